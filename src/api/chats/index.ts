export { replyToVideoConsent, setZephalMagic, shareChat, type VideoConsentReply } from "./side-requests";
export { streamChat } from "./stream-chat";
export type { StreamFrame } from "./stream-frame";
export type { ChatTurnInput } from "./thread-request";
