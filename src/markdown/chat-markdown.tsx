import { memo, useDeferredValue, useEffect, useState } from "react";
import { useWindowDimensions, View } from "react-native";

import { useReducedMotion } from "@/design/theme/reduced-motion";
import { openLink } from "@/platform/links/open-link";

import { createBlockParser } from "./block-parser";
import { findCitation, isCitation, type Citation } from "./citations";
import type { Block } from "./document";
import { createArrivalCounter, markFadingText } from "./parser/fading-text";
import { continuationOf } from "./split-markdown";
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

/** The time after which the last characters get their full colour if no more text arrives. */
const FADE_MS = 220;

const NO_CITATIONS: readonly Citation[] = [];

export type ChatMarkdownProps = {
  children: string;
  tone?: MarkdownTone;
  size?: MarkdownSize;
  /** More of the text may arrive. */
  isStreaming?: boolean;
  /** The text may end in the middle of its markup, because the answer was stopped or its connection was lost. */
  isCut?: boolean;
  /** The sources that citations refer to by their position. A new array re-renders the whole text. */
  citations?: readonly Citation[];
  /** The chunk right above, if a long text is shown in several. */
  above?: string;
  /** The text comes from a file, whose line breaks within a paragraph are not shown. */
  isFile?: boolean;
};

/** Parses a text. While it is streaming, its latest characters are marked so that they fade in. */
function useBlocks(
  markdown: string,
  isStreaming: boolean,
  isCut: boolean,
  isContinued: boolean,
  joinsLines: boolean,
): readonly Block[] {
  const [parse] = useState(() => createBlockParser({ joinsLines }));
  const [countArrival] = useState(() => createArrivalCounter(isContinued ? markdown.length : 0));
  const [wasStreaming] = useState(isStreaming);
  const [settledText, setSettledText] = useState(wasStreaming ? "" : markdown);
  const prefersReducedMotion = useReducedMotion();
  const isFading = (isStreaming || wasStreaming) && !prefersReducedMotion && settledText !== markdown;

  useEffect(() => {
    if (!isFading) return;
    const timer = setTimeout(() => setSettledText(markdown), FADE_MS);
    return () => clearTimeout(timer);
  }, [isFading, markdown]);

  const blocks = parse(markdown, isStreaming, isCut);
  return isFading ? markFadingText(blocks, countArrival(markdown.length)) : blocks;
}

/** Shows the Markdown of answers, reasoning and text files. */
export const ChatMarkdown = memo(function ChatMarkdown({
  children,
  tone = "default",
  size = "default",
  isStreaming = false,
  isCut = false,
  citations = NO_CITATIONS,
  above,
  isFile = false,
}: ChatMarkdownProps) {
  const { fontScale } = useWindowDimensions();
  const blocks = useBlocks(children, isStreaming, isCut, above !== undefined, isFile);
  // A change re-renders every text below, so it is deferred.
  const isSelectable = useDeferredValue(!isStreaming);

  function openTarget(address: string) {
    const target = isCitation(address) ? findCitation(address, citations)?.url : address;
    if (target) void openLink(target);
  }

  return (
    <MarkdownProvider
      value={{ measures: scaleMeasures(MEASURES[size], fontScale), tone: TONES[tone], citations, openLink: openTarget }}
    >
      <SelectableText isSelectable={isSelectable}>
        {/* With balanced lines, words would move to other lines while the text is streaming, and once more at its end. */}
        <View className="web:text-wrap">
          <BlockViews blocks={blocks} continues={continuationOf(above)} />
        </View>
      </SelectableText>
    </MarkdownProvider>
  );
});
