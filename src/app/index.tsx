export { ChatScreen as default } from "@/chat-screen/chat-screen";
