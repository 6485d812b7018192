export { BackendScreen as default } from "@/account/backend/backend-screen";
