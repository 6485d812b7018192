import { decodeEntities } from "@/markdown/parser/entities";
import { cutText } from "@/utils/characters";

/** A reference to another chat. It is sent as a tag at the start of the prompt. */
export type ChatRef = {
  id: string;
  label: string;
};

const LABEL_LENGTH = 23;
const TAG = /<chat-ref(?!\w)([^<>]*)>(?:<\/chat-ref>)?/gi;
const MENTION = /(?:^|\s)@$/;

const escape = (text: string) =>
  text.replaceAll("&", "&amp;").replaceAll('"', "&quot;").replaceAll("<", "&lt;").replaceAll(">", "&gt;");

export const serializeChatRef = ({ id, label }: ChatRef) =>
  `<chat-ref data-id="${id}" data-label="${escape(label)}"></chat-ref>`;

/** Accepts curly quotation marks as well, because keyboards put them in place of straight ones. */
function readAttribute(attributes: string, name: "data-id" | "data-label"): string {
  const value = new RegExp(`${name}\\s*=\\s*(?:"([^"]*)"|["“”]([^"“”]*)["“”])`, "i").exec(attributes);
  return decodeEntities(value?.[1] ?? value?.[2] ?? "", { isInTag: true });
}

/** Splits a prompt into its references and its text. */
export function splitChatRefs(prompt: string): { refs: ChatRef[]; text: string } {
  const refs: ChatRef[] = [];
  const text = prompt.replace(TAG, (_tag, attributes: string) => {
    const id = readAttribute(attributes, "data-id");
    if (id) refs.push({ id, label: readAttribute(attributes, "data-label") });
    return "";
  });
  return refs.length > 0 ? { refs, text: text.trim() } : { refs, text: prompt };
}

export const truncateChatLabel = (label: string) =>
  label.length > LABEL_LENGTH ? `${cutText(label, LABEL_LENGTH)}...` : label;

/** Whether the text ends with an "@" that begins a word. Then the composer offers chats to refer to. */
export const endsWithMention = (text: string) => MENTION.test(text);

export const withoutMention = (text: string) => (endsWithMention(text) ? text.slice(0, -1) : text);
