import { memo } from "react";
import { View } from "react-native";

import { isRightToLeft, type Block } from "../document";
import { BlockText } from "./block-text";
import { CodeBlock } from "./code-block";
import { BlockFormula } from "./formula";
import { List } from "./list";
import { LongColumn } from "./long-column";
import { LookProvider, TONES, useLook, type Measures } from "./look";
import { Picture } from "./picture";
import { drawSpans } from "./spans";
import { Table } from "./table";

/**
 * Each block brings its whole gap to the one before it, and what it needs more than that below. So a text that is cut
 * into several views keeps its height.
 */
function gapAbove(block: Block, measures: Measures, isInItem: boolean): number {
  switch (block.kind) {
    case "paragraph":
      return block.goesOn ? 0 : measures.paragraphGap;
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
  const look = useLook();
  return (
    <View
      className={`p-0.5 ${isRightToLeft(blocks) ? "flex-row-reverse" : "flex-row"}`}
      style={{ marginTop: gap, gap: look.measures.blockPadding }}
    >
      <View className="w-[3px] rounded-[3px] bg-border" />
      <View className="flex-1">
        <LookProvider value={{ ...look, tone: TONES.muted }}>
          <BlockViews blocks={blocks} />
        </LookProvider>
      </View>
    </View>
  );
}

type BlockProps = {
  block: Block;
  /** Nothing stands above the block, so its gap falls away. */
  isFlush: boolean;
  isInItem: boolean;
};

const BlockView = memo(function BlockView({ block, isFlush, isInItem }: BlockProps) {
  const look = useLook();
  const { measures, tone } = look;
  const gap = isFlush ? 0 : gapAbove(block, measures, isInItem);
  switch (block.kind) {
    case "paragraph":
      return (
        <BlockText spans={block.spans} className={`font-sans ${measures.body} ${tone.text}`} style={{ marginTop: gap }}>
          {drawSpans(block.spans, look)}
        </BlockText>
      );
    case "heading": {
      const letter = measures.headingLetters[block.level - 1] ?? measures.letter;
      return (
        <BlockText
          spans={block.spans}
          role="heading"
          aria-level={block.level}
          className={`font-medium ${measures.headings[Math.min(block.level, 6) - 1]} ${tone.text}`}
          style={{ marginTop: gap, marginBottom: gapBelow(headingGap(block.level, measures).below, measures) }}
        >
          {drawSpans(block.spans, { ...look, measures: { ...measures, letter } })}
        </BlockText>
      );
    }
    case "code":
      return <CodeBlock text={block.text} language={block.language} gap={gap} />;
    case "math":
      return <BlockFormula text={block.text} isUnfinished={block.isUnfinished} gap={gap} />;
    case "image":
      return <Picture {...block} gap={gap} />;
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

/** Blocks below each other. A block that stays the same object is not drawn again. */
export function BlockViews({ blocks, goesOn }: { blocks: readonly Block[]; goesOn?: "text" | "list" }) {
  return (
    <LongColumn
      parts={blocks}
      draw={(block, index) => (
        <BlockView
          key={index}
          block={block}
          isFlush={index === 0 && goesOn === undefined}
          isInItem={index === 0 && goesOn === "list"}
        />
      )}
    />
  );
}

function ItemBlocks({ blocks }: { blocks: readonly Block[] }) {
  return blocks.map((block, index) => <BlockView key={index} block={block} isFlush={index === 0} isInItem />);
}
