/*
 * Lays out the steps of an answer as a vertical chain inside a window of limited height. Progress
 * parts go to a link of their own, which shows either a web search with its query and sources or
 * the general step details. Other parts are drawn as reasoning text. Each link places its own dot,
 * relying on the padding of the rail around the chain.
 */
import Search from "lucide-react-native/icons/search";
import type { ReactNode } from "react";
import { View } from "react-native";

import type { ProgressPart } from "@/chat/parts/message-part";
import { SlidingWindow } from "@/design/effects/sliding-window";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { ChatMarkdown } from "@/markdown/chat-markdown";

import type { AnswerStep } from "../answer-parts";
import { ProgressSteps, SourcesList } from "./step-content";
import { isWebSearchStep, linksOf, progressTitle, searchQuery, type VideoOutcome } from "./step-kinds";

/**
 * The most height the chain takes up. Longer chains scroll inside the window.
 */
const HEIGHT = 340;

/** One step, with a dot on the vertical line of the `StepRail` around the chain. */
function ChainLink({ children }: { children: ReactNode }) {
  return (
    <View className="gap-1.5">
      <View className="absolute top-[5px] -left-[15px] size-[7px] rounded-full border border-muted-foreground/40 bg-background" />
      {children}
    </View>
  );
}

function ChainCaption({ children }: { children: string }) {
  return (
    <Text variant="caption-2" weight="medium" tone="muted" className="uppercase">
      {children}
    </Text>
  );
}

function ProgressChainLink({ part, video }: { part: ProgressPart; video?: VideoOutcome }) {
  const t = useText();
  // One web search step is enough to draw the whole part as a search. The part's other steps are
  // then not listed.
  const webSteps = part.steps.filter(isWebSearchStep);
  if (webSteps.length === 0) {
    return (
      <ChainLink>
        <ChainCaption>{progressTitle(part, false, t, video) ?? t("chat.assistant.step")}</ChainCaption>
        <ProgressSteps part={part} />
      </ChainLink>
    );
  }
  // Shows the first query that is found, while the sources below come from all web search steps of
  // the part. Without a query, the caption changes and the pill is left out.
  const query = webSteps.map(searchQuery).find((text) => text !== undefined);
  const sources = linksOf(webSteps);
  return (
    <ChainLink>
      <View className="flex-row items-center gap-1.5">
        <Icon icon={Search} className="size-3.5 text-muted-foreground" />
        <ChainCaption>
          {t(query === undefined ? "chat.assistant.searchedWeb" : "chat.assistant.searchedFor")}
        </ChainCaption>
        {query !== undefined && (
          <View className="shrink rounded-full bg-muted px-2 py-0.5">
            <Text variant="caption" tone="default" numberOfLines={1}>
              {query}
            </Text>
          </View>
        )}
      </View>
      {sources.length > 0 && <SourcesList sources={sources} plain />}
    </ChainLink>
  );
}

/** All steps of a finished answer with their details, one below the other. */
export function StepChain({ steps }: { steps: readonly AnswerStep[] }) {
  const t = useText();
  // The negative margin and the padding inside are both 15px and cancel out, so the text stays in
  // line with the rail's content.
  return (
    // The scroll view clips at its edges, so it must be wide enough for the dots on the rail.
    <View className="-ml-[15px]">
      <SlidingWindow follow={false} maxHeight={HEIGHT}>
        <View className="gap-4 pl-[15px]">
          {steps.map(({ key, part, video }) => {
            if (part.type === "progress") return <ProgressChainLink key={key} part={part} video={video} />;
            // Text of nothing but white space gives no link at all, so no dot or caption stands
            // there alone.
            const text = part.text.trim();
            return (
              text !== "" && (
                <ChainLink key={key}>
                  <ChainCaption>{t("chat.assistant.reasoning")}</ChainCaption>
                  <ChatMarkdown size="compact" tone="muted" isCut>
                    {text}
                  </ChatMarkdown>
                </ChainLink>
              )
            );
          })}
        </View>
      </SlidingWindow>
    </View>
  );
}
