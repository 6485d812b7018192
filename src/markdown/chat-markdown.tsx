import { memo, useDeferredValue, useEffect, useRef, useState } from "react";
import { useWindowDimensions, View } from "react-native";

import { useReducedMotion } from "@/design/theme/reduced-motion";
import { openLink } from "@/platform/links/open-link";

import { createBlockParser } from "./block-parser";
import { findCitation, isCitation, type Citation } from "./citations";
import type { Block } from "./document";
import { continuationOf } from "./split-markdown";
import { createArrivalCounter, markFadingText } from "./parser/fading-text";
import { SelectableText } from "./views/block-text";
import { BlockViews } from "./views/block-views";
import {
  scaleMeasures,
  MarkdownProvider,
  MEASURES,
  TONES,
  type MarkdownSize,
  type MarkdownTone,
} from "./views/markdown-context";

/** How long text that arrives takes to gain its full colour when nothing follows it. */
const SETTLING_MS = 220;

const NO_CITATIONS: readonly Citation[] = [];

export type ChatMarkdownProps = {
  children: string;
  tone?: MarkdownTone;
  size?: MarkdownSize;
  /** The text is still arriving. */
  isStreaming?: boolean;
  /** The sources that the text's links name, counted from 1. Another list has the whole text drawn again. */
  citations?: readonly Citation[];
  /** The text from which this one goes on, right above it. */
  above?: string;
  /** The text is a file's, whose lines may have been wrapped. */
  isFile?: boolean;
};

/** The blocks of a text, whose end fades in while it arrives. */
function useBlocks(
  markdown: string,
  isStreaming: boolean,
  isContinued: boolean,
  joinsLines: boolean,
): readonly Block[] {
  const [parse] = useState(() => createBlockParser({ joinsLines }));
  const [countArrival] = useState(() => createArrivalCounter(isContinued ? markdown.length : 0));
  const [wasStreaming] = useState(isStreaming);
  const [settledText, setSettledText] = useState(wasStreaming ? "" : markdown);
  const isStill = useReducedMotion();
  const isFading = (isStreaming || wasStreaming) && !isStill && settledText !== markdown;

  useEffect(() => {
    if (!isFading) return;
    const timer = setTimeout(() => setSettledText(markdown), SETTLING_MS);
    return () => clearTimeout(timer);
  }, [isFading, markdown]);

  const blocks = parse(markdown, isStreaming);
  return isFading ? markFadingText(blocks, countArrival(markdown.length)) : blocks;
}

/** Markdown as a conversation shows it: answers, reasoning, and files of text. */
export const ChatMarkdown = memo(function ChatMarkdown({
  children,
  tone = "default",
  size = "default",
  isStreaming = false,
  citations = NO_CITATIONS,
  above,
  isFile = false,
}: ChatMarkdownProps) {
  const { fontScale } = useWindowDimensions();
  const blocks = useBlocks(children, isStreaming, above !== undefined, isFile);
  // Each text learns of it, which may take its time.
  const isSelectable = useDeferredValue(!isStreaming);
  const latestCitations = useRef(citations);
  useEffect(() => {
    latestCitations.current = citations;
  }, [citations]);
  const [openTarget] = useState(() => (address: string) => {
    const target = isCitation(address) ? findCitation(address, latestCitations.current)?.url : address;
    if (target) void openLink(target);
  });

  return (
    <MarkdownProvider
      value={{ measures: scaleMeasures(MEASURES[size], fontScale), tone: TONES[tone], citations, openLink: openTarget }}
    >
      <SelectableText isSelectable={isSelectable}>
        {/* Evenly broken, a text that still arrives would jump about. */}
        <View className={isSelectable ? undefined : "web:text-wrap"}>
          <BlockViews blocks={blocks} continues={continuationOf(above)} />
        </View>
      </SelectableText>
    </MarkdownProvider>
  );
});
