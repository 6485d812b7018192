/** A reference to another chat, carried as a tag at the front of a prompt. */
export interface ChatRef {
  id: string;
  label: string;
}

const LABEL_LENGTH = 23;

const escape = (text: string) =>
  text.replaceAll("&", "&amp;").replaceAll('"', "&quot;").replaceAll("<", "&lt;").replaceAll(">", "&gt;");

const unescape = (text: string) =>
  text.replaceAll("&quot;", '"').replaceAll("&lt;", "<").replaceAll("&gt;", ">").replaceAll("&amp;", "&");

export const serializeChatRef = ({ id, label }: ChatRef) =>
  `<chat-ref data-id="${id}" data-label="${escape(label)}"></chat-ref>`;

const TAG = /<chat-ref(?![\w])([^>]*)>(?:<\/chat-ref>)?/gi;

/** An attribute in quotation marks; some keyboards and models write curly ones. */
function attribute(attributes: string, name: "data-id" | "data-label"): string {
  const value = new RegExp(`${name}\\s*=\\s*(?:"([^"]*)["”“]|[“”]([^"“”]*)["“”])`, "i").exec(attributes);
  return unescape(value?.[1] ?? value?.[2] ?? "");
}
