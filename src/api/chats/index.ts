export { createStreamChat, type StreamChat } from "./stream-chat";
export type { StreamFrame } from "./stream-frame";
export type { ChatTurnInput } from "./thread-request";
export { replyToVideoConsent, type VideoConsentReply } from "./video-consent";
