import { memo, useState, type ReactNode } from "react";
import { Text, View } from "react-native";

import { SideScroll } from "@/design/lists/side-scroll";

import type { CodeColor, CodePiece } from "../code/highlight";
import { createPainter } from "../code/painter";
import { BlockText } from "./block-text";
import { useLook } from "./look";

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
    <BlockText className={`font-mono text-foreground web:whitespace-pre ${size}`}>{pieces.map(drawPiece)}</BlockText>
  );
});

/** Long lines scroll sideways, so that code keeps its shape. */
export function CodeBlock({ text, language, gap }: { text: string; language: string; gap: number }) {
  const { measures } = useLook();
  const [paint] = useState(createPainter);
  return (
    <View
      className="overflow-hidden border border-border bg-secondary"
      style={{ borderRadius: measures.blockRadius, marginTop: gap }}
    >
      <SideScroll contentContainerStyle={{ padding: measures.blockPadding }}>
        <View>
          {paint(text, language).map(({ pieces }, index) => (
            <CodeLines key={index} pieces={pieces} size={measures.code} />
          ))}
        </View>
      </SideScroll>
    </View>
  );
}
