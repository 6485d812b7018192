import type { ComponentType } from "react";
import { View } from "react-native";

import { CraftCard } from "@/answer-content/crafts/craft-card";
import type { ChatImage } from "@/answer-content/images/chat-image";
import { ImageAttachments } from "@/answer-content/images/image-attachments";
import { GravityResultCards } from "@/answer-content/results/gravity-result-cards";
import { readTextMedia, type TextMedia } from "@/api/text-media";
import { getTextFromParts, type MessagePart, type SourceLink } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";
import type { VideoQuestions } from "@/chat/turn/video-questions";
import { ChatMarkdown } from "@/markdown/chat-markdown";
import { useMayLoad, WithheldMedia } from "@/markdown/views/text-media";

import { lastAnswerIndex, answerSteps } from "./answer-parts";
import { StepGroup } from "./steps/step-group";
import { VideoConsentView, VideoView } from "./video-views";

type PartKind = MessagePart["type"];

/** What each view of an answer's parts is given. Parts that belong together share one view. */
type PartGroupProps = {
  message: ThreadMessage;
  /** All parts of the message, long texts cut; those to draw stand from `from` up to the one before `to`. */
  parts: readonly MessagePart[];
  from: number;
  to: number;
  isAnswering: boolean;
  videos: VideoQuestions;
  /** The same list for as long as no source joins it. */
  sources: readonly SourceLink[];
};

export type PartViewProps<Kind extends PartKind> = PartGroupProps & {
  /** The part to draw, or the first of several. */
  part: Extract<MessagePart, { type: Kind }>;
};

function TextView({ part, parts, from, isAnswering, sources }: PartViewProps<"text">) {
  if (part.text === "") return null;
  const isStreaming = isAnswering && from === parts.length - 1;
  const before = parts[from - 1];
  return (
    <ChatMarkdown
      isStreaming={isStreaming}
      above={before?.type === "text" ? before.text : undefined}
      citations={sources}
    >
      {part.text}
    </ChatMarkdown>
  );
}

/** Pictures that follow each other. */
function ImagesView({ parts, from, to }: PartGroupProps) {
  const mayLoad = useMayLoad();
  const images: ChatImage[] = [];
  const withheld: TextMedia[] = [];
  parts.slice(from, to).forEach((part, place) => {
    const media = part.type === "image" ? readTextMedia(part.url) : undefined;
    if (part.type !== "image" || !media) return;
    const { alt, width, height } = part;
    // Only the server itself tells the size of a picture, with those that it has made.
    if (width === undefined && !mayLoad(media)) withheld.push(media);
    else images.push({ id: `${from + place}-${part.url}`, url: media.url, fileName: alt, width, height });
  });
  return (
    <View className="my-2 gap-2">
      <ImageAttachments images={images} />
      {withheld.map((media, index) => (
        <WithheldMedia key={index} media={media} kind="image" />
      ))}
    </View>
  );
}

/** What was done for the answer, step by step. */
function StepsView({ message, parts, from, to, isAnswering, videos }: PartGroupProps) {
  const members = answerSteps(message, parts, { from, to }, videos);
  return (
    <View className="pb-1.5">
      <StepGroup
        place={`${message.id} ${members[0]?.key}`}
        members={members}
        isAnswering={isAnswering}
        hasAnswer={lastAnswerIndex(parts) >= 0}
      />
    </View>
  );
}

function CraftView({ message, part, parts, from, isAnswering }: PartViewProps<"craft">) {
  const index = parts.slice(0, from).filter(({ type }) => type === "craft").length;
  return (
    <View className="my-2">
      <CraftCard
        craft={part.craft}
        isStreaming={isAnswering && part.craft.status === "pending"}
        index={index}
        messageId={message.id}
      />
    </View>
  );
}

/** What a search found. The text that follows tells which is best. */
function ResultsView({ part, parts, from, isAnswering }: PartViewProps<"products" | "services">) {
  return <GravityResultCards part={part} replyText={getTextFromParts(parts.slice(from))} isStreaming={isAnswering} />;
}

const PART_VIEWS: { [Kind in PartKind]: ComponentType<PartViewProps<Kind>> } = {
  text: TextView,
  reasoning: StepsView,
  progress: StepsView,
  image: ImagesView,
  video: VideoView,
  "video-consent": VideoConsentView,
  craft: CraftView,
  products: ResultsView,
  services: ResultsView,
};

/** A part of an answer, with those that are drawn together with it. */
export function AnswerPart(props: PartViewProps<PartKind>) {
  // The table pairs each kind with a view that takes it, which the compiler can't follow through a lookup.
  const PartView = PART_VIEWS[props.part.type] as ComponentType<PartViewProps<PartKind>>;
  return <PartView {...props} />;
}
