export { ProjectChatScreen as default } from "@/chat-screen/project-chat-screen";
