import { endsWithMention, serializeChatRef, splitChatRefs, truncateChatLabel, withoutMention } from "./chat-refs";

const LABEL = 'Tom & "Jerry" <3 “friends” &amp; more';

test.each([
  {
    name: "what was written, whatever the label holds",
    prompt: `${serializeChatRef({ id: "a", label: LABEL })} Go on`,
    refs: [{ id: "a", label: LABEL }],
    text: "Go on",
  },
  {
    name: "several references, in order",
    prompt: 'Compare <chat-ref data-id="a"></chat-ref> and <chat-ref data-id="b" data-label="B">.',
    refs: [
      { id: "a", label: "" },
      { id: "b", label: "B" },
    ],
    text: "Compare  and .",
  },
  {
    name: "curly quotation marks and capitals",
    prompt: "<CHAT-REF DATA-ID=“a” data-label=“Trip to Rome”></CHAT-REF> More",
    refs: [{ id: "a", label: "Trip to Rome" }],
    text: "More",
  },
  {
    name: "nothing of a tag without an id, nor of its like",
    prompt: ' <chat-ref data-label="A"></chat-ref> <chat-reference data-id="a"> ',
    refs: [],
    text: ' <chat-ref data-label="A"></chat-ref> <chat-reference data-id="a"> ',
  },
])("reads $name", ({ prompt, refs, text }) => expect(splitChatRefs(prompt)).toEqual({ refs, text }));

test.each([
  { text: "@", mention: true },
  { text: "Like in @", mention: true },
  { text: "Like in\n@", mention: true },
  { text: "me@", mention: false },
  { text: "@ ", mention: false },
  { text: "", mention: false },
])("a mention ends $text: $mention", ({ text, mention }) => {
  expect(endsWithMention(text)).toBe(mention);
  expect(withoutMention(text)).toBe(mention ? text.slice(0, -1) : text);
});

test.each([
  { label: "a".repeat(23), shown: "a".repeat(23) },
  { label: "a".repeat(30), shown: `${"a".repeat(23)}...` },
  { label: `${"a".repeat(22)}😀 trip`, shown: `${"a".repeat(22)}...` },
])("shortens $label", ({ label, shown }) => expect(truncateChatLabel(label)).toBe(shown));
