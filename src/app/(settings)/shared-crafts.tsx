export { SharedCraftsScreen as default } from "@/account/shared-links/shared-crafts-screen";
