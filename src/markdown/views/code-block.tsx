import { memo, useState, type ReactNode } from "react";
import { Text, View } from "react-native";

import { HorizontalScrollView } from "@/design/lists/horizontal-scroll-view";

import type { CodeColor, CodePiece } from "../code/highlight";
import { createIncrementalHighlighter, type HighlightedLines } from "../code/incremental-highlighter";
import { LEFT_TO_RIGHT } from "../code/left-to-right";
import { BlockText, useSingleText } from "./block-text";
import { useMarkdownContext } from "./markdown-context";

const COLORS: Record<CodeColor, string> = {
  keyword: "text-code-keyword",
  string: "text-code-string",
  literal: "text-code-literal",
  function: "text-code-function",
  type: "text-code-type",
  tag: "text-code-tag",
  comment: "text-code-comment",
};

function drawPiece({ text, color }: CodePiece, index: number): ReactNode {
  if (!color) return text;
  return (
    <Text key={index} className={COLORS[color]}>
      {text}
    </Text>
  );
}

const CodeLines = memo(function CodeLines({ pieces, size }: { pieces: CodePiece[]; size: string }) {
  return (
    <BlockText {...LEFT_TO_RIGHT} className={`font-mono text-foreground web:whitespace-pre ${size}`}>
      {pieces.map(drawPiece)}
    </BlockText>
  );
});

/** Very long code is split into several texts, since a phone would take long to lay out a single one. */
const GROUPS_IN_TEXT = 30;

function joinGroups(groups: readonly HighlightedLines[]): CodePiece[][] {
  const texts: CodePiece[][] = [];
  groups.forEach(({ pieces }, index) => {
    if (index % GROUPS_IN_TEXT === 0) texts.push([...pieces]);
    else texts.at(-1)!.push({ text: "\n" }, ...pieces);
  });
  return texts;
}

/** Code with syntax colours. Long lines scroll sideways instead of wrapping. */
export function CodeBlock({ text, language, gap }: { text: string; language: string; gap: number }) {
  const { measures } = useMarkdownContext();
  const [highlight] = useState(createIncrementalHighlighter);
  const groups = highlight(text, language);
  const texts = useSingleText() ? joinGroups(groups) : groups.map(({ pieces }) => pieces);
  return (
    <View
      className="overflow-hidden border border-border bg-secondary"
      style={{ borderRadius: measures.blockRadius, marginTop: gap }}
    >
      <HorizontalScrollView contentContainerStyle={{ padding: measures.blockPadding }}>
        <View>
          {texts.map((pieces, index) => (
            <CodeLines key={index} pieces={pieces} size={measures.code} />
          ))}
        </View>
      </HorizontalScrollView>
    </View>
  );
}
