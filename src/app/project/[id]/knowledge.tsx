export { EmptyScreen as default } from "@/shell/signed-in/empty-screen";
