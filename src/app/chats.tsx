export { ChatsScreen as default } from "@/drawer/chats-screen";
