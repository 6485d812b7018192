export type { ThreadRequest } from "../generated/types.gen";
export { replyToVideoConsent, setZephalMagic, shareChat, type VideoConsentReply } from "./side-requests";
export { streamChat } from "./stream-chat";
export { KNOWN_STREAM_EVENTS, type StreamFrame } from "./stream-frame";
export type { ChatTurnInput } from "./thread-request";
