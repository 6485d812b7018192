import { memo } from "react";
import { View } from "react-native";

import { isRightToLeft, type Block } from "../document";
import { BlockImage } from "./block-image";
import { BlockText } from "./block-text";
import { CodeBlock } from "./code-block";
import { BlockFormula } from "./formula";
import { List } from "./list";
import { LongColumn } from "./long-column";
import { MarkdownProvider, TONES, useMarkdownContext, type Measures } from "./markdown-context";
import { drawSpans } from "./spans";
import { Table } from "./table";

/**
 * The space above a block. Only a block that needs more space below than a paragraph's gap adds the difference there,
 * so a text keeps its height when it is split into several views.
 */
function gapAbove(block: Block, measures: Measures, isInItem: boolean): number {
  switch (block.kind) {
    case "paragraph":
      return block.continues ? 0 : measures.paragraphGap;
    case "list":
      return isInItem ? measures.itemGap : measures.paragraphGap;
    case "heading":
      return headingGap(block.level, measures).above;
    case "rule":
      return measures.ruleGap;
    default:
      return measures.blockGap;
  }
}

const gapBelow = (below: number, { paragraphGap }: Measures) => Math.max(0, below - paragraphGap);

const headingGap = (level: number, { headingGaps }: Measures) => headingGaps[Math.min(level, headingGaps.length) - 1]!;

function Quote({ blocks, gap }: { blocks: readonly Block[]; gap: number }) {
  const context = useMarkdownContext();
  return (
    <View
      className={`p-0.5 ${isRightToLeft(blocks) ? "flex-row-reverse" : "flex-row"}`}
      style={{ marginTop: gap, gap: context.measures.blockPadding }}
    >
      <View className="w-[3px] rounded-[3px] bg-border" />
      <View className="flex-1">
        <MarkdownProvider value={{ ...context, tone: TONES.muted }}>
          <BlockViews blocks={blocks} />
        </MarkdownProvider>
      </View>
    </View>
  );
}

type BlockProps = {
  block: Block;
  /** The first block has no space above it. */
  isFlush: boolean;
  isInItem: boolean;
};

const BlockView = memo(function BlockView({ block, isFlush, isInItem }: BlockProps) {
  const context = useMarkdownContext();
  const { measures, tone } = context;
  const gap = isFlush ? 0 : gapAbove(block, measures, isInItem);
  switch (block.kind) {
    case "paragraph":
      return (
        <BlockText spans={block.spans} className={`font-sans ${measures.body} ${tone.text}`} style={{ marginTop: gap }}>
          {drawSpans(block.spans, context)}
        </BlockText>
      );
    case "heading": {
      const fontSize = measures.headingFontSizes[block.level - 1] ?? measures.fontSize;
      return (
        <BlockText
          spans={block.spans}
          role="heading"
          aria-level={block.level}
          className={`font-medium ${measures.headings[Math.min(block.level, 6) - 1]} ${tone.text}`}
          style={{ marginTop: gap, marginBottom: gapBelow(headingGap(block.level, measures).below, measures) }}
        >
          {drawSpans(block.spans, { ...context, measures: { ...measures, fontSize } })}
        </BlockText>
      );
    }
    case "code":
      return <CodeBlock text={block.text} language={block.language} gap={gap} />;
    case "formula":
      return <BlockFormula text={block.text} isUnfinished={block.isUnfinished} gap={gap} />;
    case "image":
      return <BlockImage {...block} gap={gap} />;
    case "quote":
      return <Quote blocks={block.blocks} gap={gap} />;
    case "list":
      return <List {...block} gap={gap} Blocks={ItemBlocks} />;
    case "table":
      return <Table {...block} gap={gap} />;
    case "rule":
      return <View className="h-px bg-border" style={{ marginTop: gap, marginBottom: gapBelow(gap, measures) }} />;
  }
});

/** Shows blocks below each other. `continues` tells what the text above ended with, if there is one. */
export function BlockViews({ blocks, continues }: { blocks: readonly Block[]; continues?: "text" | "list" }) {
  return (
    <LongColumn
      parts={blocks}
      draw={(block, index) => (
        <BlockView
          key={index}
          block={block}
          isFlush={index === 0 && continues === undefined}
          isInItem={index === 0 && continues === "list"}
        />
      )}
    />
  );
}

function ItemBlocks({ blocks }: { blocks: readonly Block[] }) {
  return blocks.map((block, index) => <BlockView key={index} block={block} isFlush={index === 0} isInItem />);
}
