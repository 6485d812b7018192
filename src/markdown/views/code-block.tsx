import { memo, useState, type ReactNode } from "react";
import { Text, View } from "react-native";

import { HorizontalScrollView } from "@/design/lists/horizontal-scroll-view";

import { LEFT_TO_RIGHT } from "../code/left-to-right";
import type { CodeColor, CodePiece } from "../code/highlight";
import { createIncrementalHighlighter, type HighlightedLines } from "../code/incremental-highlighter";
import { BlockText, useWholeText } from "./block-text";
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

/** So many groups of lines make one text that can be selected. More would take a phone long to lay out. */
const MOST_GROUPS = 30;

function joinGroups(groups: readonly HighlightedLines[]): CodePiece[][] {
  const texts: CodePiece[][] = [];
  groups.forEach(({ pieces }, index) => {
    if (index % MOST_GROUPS === 0) texts.push([...pieces]);
    else texts.at(-1)!.push({ text: "\n" }, ...pieces);
  });
  return texts;
}

/** Long lines scroll sideways, so that code keeps its shape. */
export function CodeBlock({ text, language, gap }: { text: string; language: string; gap: number }) {
  const { measures } = useMarkdownContext();
  const [paint] = useState(createIncrementalHighlighter);
  const groups = paint(text, language);
  const texts = useWholeText() ? joinGroups(groups) : groups.map(({ pieces }) => pieces);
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
