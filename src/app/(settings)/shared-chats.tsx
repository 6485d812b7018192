export { SharedChatsScreen as default } from "@/account/shared-links/shared-chats-screen";
