import { memo, useEffect, useRef, useState } from "react";
import { View } from "react-native";

import { openLink } from "@/platform/open-link";

import { createBlockParser } from "./blocks";
import { SelectableText } from "./views/block-text";
import { BlockViews } from "./views/block-views";
import { LookProvider, MEASURES, type MarkdownSize, type MarkdownTone } from "./views/look";

const TONES: Record<MarkdownTone, string> = { default: "text-foreground", muted: "text-muted-foreground" };

/** The address that a link leads to: "cite:2" stands for the second citation. */
export function targetOf(address: string, citations: readonly string[] = []): string | undefined {
  const citation = /^cite:(.*)$/s.exec(address);
  return citation ? citations[parseInt(citation[1] ?? "", 10) - 1] : address;
}

export type ChatMarkdownProps = {
  children: string;
  tone?: MarkdownTone;
  size?: MarkdownSize;
  /** The text is still arriving. */
  isStreaming?: boolean;
  /** The addresses of the citations that the text's links name, counted from 1. */
  citations?: readonly string[];
  /** The text goes on from another one right above it. */
  isContinued?: boolean;
};

/** Markdown as a conversation shows it: answers, reasoning, and files of text. */
export const ChatMarkdown = memo(function ChatMarkdown({
  children,
  tone = "default",
  size = "default",
  isStreaming = false,
  citations,
  isContinued = false,
}: ChatMarkdownProps) {
  const [parse] = useState(createBlockParser);
  const latestCitations = useRef(citations);
  useEffect(() => {
    latestCitations.current = citations;
  }, [citations]);
  const [openTarget] = useState(() => (address: string) => {
    const target = targetOf(address, latestCitations.current);
    if (target) void openLink(target);
  });

  return (
    <LookProvider value={{ measures: MEASURES[size], tone: TONES[tone], openLink: openTarget }}>
      <SelectableText isSelectable={!isStreaming}>
        <View>
          <BlockViews blocks={parse(children, isStreaming)} isFlush={!isContinued} />
        </View>
      </SelectableText>
    </LookProvider>
  );
});
