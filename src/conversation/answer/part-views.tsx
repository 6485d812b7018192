import type { ComponentType } from "react";
import { View } from "react-native";

import { CraftCard } from "@/answer-content/crafts/craft-card";
import type { ChatImage } from "@/answer-content/images/chat-image";
import { ImageAttachments } from "@/answer-content/images/image-attachments";
import { GravityResultCards } from "@/answer-content/results/gravity-result-cards";
import { readTextMedia, type TextMedia } from "@/api/text-media";
import { getTextFromParts, type MessagePart, type SourceLink } from "@/chat/parts/message-part";
import type { ThreadMessage } from "@/chat/tree/message-tree";
import type { VideoProposals } from "@/chat/turn/video-proposals";
import { ChatMarkdown } from "@/markdown/chat-markdown";
import { useMayLoad, WithheldMedia } from "@/markdown/views/text-media";

import { lastTextIndex, answerSteps } from "./answer-parts";
import { StepGroup } from "./steps/step-group";
import { VideoConsentView, VideoView } from "./video-views";

type PartKind = MessagePart["type"];

/** The props of each view of an answer. */
type PartGroupProps = {
  message: ThreadMessage;
  /** All parts of the message, with long texts cut into chunks. The view draws those from index `from` up to `to`. */
  parts: readonly MessagePart[];
  from: number;
  to: number;
  isAnswering: boolean;
  videos: VideoProposals;
  /** The same array until a source is added, so that finished text isn't rendered again. */
  sources: readonly SourceLink[];
};

export type PartViewProps<Kind extends PartKind> = PartGroupProps & {
  /** The part to draw, or the first of several. */
  part: Extract<MessagePart, { type: Kind }>;
};

function TextView({ message, part, parts, from, isAnswering, sources }: PartViewProps<"text">) {
  if (part.text === "") return null;
  const isLast = from === parts.length - 1;
  const before = parts[from - 1];
  return (
    <ChatMarkdown
      isStreaming={isAnswering && isLast}
      // Only complete answers have a usage.
      isCut={!isAnswering && isLast && !message.usage}
      above={before?.type === "text" ? before.text : undefined}
      citations={sources}
    >
      {part.text}
    </ChatMarkdown>
  );
}

/** Images that follow each other. */
function ImagesView({ parts, from, to }: PartGroupProps) {
  const mayLoad = useMayLoad();
  const images: ChatImage[] = [];
  const withheld: TextMedia[] = [];
  parts.slice(from, to).forEach((part, offset) => {
    const media = part.type === "image" ? readTextMedia(part.url) : undefined;
    if (part.type !== "image" || !media) return;
    const { alt, width, height } = part;
    // Images with a size were made by the server. Others come from anywhere, and may need the user's tap to load.
    if (width === undefined && !mayLoad(media)) withheld.push(media);
    else images.push({ id: `${from + offset}-${part.url}`, url: media.url, fileName: alt, width, height });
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

function StepsView({ message, parts, from, to, isAnswering, videos }: PartGroupProps) {
  const steps = answerSteps(message, parts, { from, to }, videos);
  return (
    <View className="pb-1.5">
      <StepGroup
        stateKey={`${message.id} ${steps[0]?.key}`}
        steps={steps}
        isAnswering={isAnswering}
        hasAnswer={lastTextIndex(parts) >= 0}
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

/** The results of a search for products or services. The text that follows names the best one. */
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

/** Draws a group of parts with the view for their type. */
export function AnswerPart(props: PartViewProps<PartKind>) {
  // TypeScript can't see that the looked-up view takes this type of part.
  const PartView = PART_VIEWS[props.part.type] as ComponentType<PartViewProps<PartKind>>;
  return <PartView {...props} />;
}
