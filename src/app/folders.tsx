export { FoldersScreen as default } from "@/drawer/folders-screen";
