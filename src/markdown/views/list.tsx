import Check from "lucide-react-native/icons/check";
import { memo, useId, type ComponentType } from "react";
import { View } from "react-native";

import { Icon } from "@/design/text/icon";

import { isRightToLeft, type Block, type ListItem } from "../document";
import { BlockText } from "./block-text";
import { LongColumn } from "./long-column";
import { MarkdownProvider, TONES, useMarkdownContext, type Measures, type ToneClasses } from "./markdown-context";

function Checkbox({ isDone, nameId }: { isDone: boolean; nameId: string }) {
  const { checkboxSize } = useMarkdownContext().measures;
  return (
    <View
      accessible
      tabIndex={-1}
      role="checkbox"
      aria-checked={isDone}
      aria-disabled
      aria-labelledby={nameId}
      className={`items-center justify-center rounded-[4px] border ${
        isDone ? "border-foreground bg-foreground" : "border-muted-foreground"
      }`}
      style={{ width: checkboxSize, height: checkboxSize }}
    >
      {isDone && <Icon icon={Check} className="size-3 text-background" strokeWidth={3} />}
    </View>
  );
}

/**
 * The width for an item's marker. Numbers get room for two digits, so that a list doesn't move when it grows to ten
 * items.
 */
const markerColumnWidth = (number: number | undefined, { markerWidth, digitWidth }: Measures) =>
  number === undefined ? markerWidth : Math.round((Math.max(2, String(number).length) + 0.3) * digitWidth);

/** An invisible letter that is written from right to left. It puts the full stop on the left of a number. */
const RIGHT_TO_LEFT_MARK = "\u200f";

type MarkerProps = { number?: number; isDone?: boolean; isMirrored: boolean; nameId: string };

function Marker({ number, isDone, isMirrored, nameId }: MarkerProps) {
  const { measures } = useMarkdownContext();
  if (isDone !== undefined) return <Checkbox isDone={isDone} nameId={nameId} />;
  if (number !== undefined) {
    return (
      <BlockText className={`font-sans text-muted-foreground ${measures.body}`}>
        {`${isMirrored ? RIGHT_TO_LEFT_MARK : ""}${number}.`}
      </BlockText>
    );
  }
  return (
    <View
      className="rounded-full bg-muted-foreground"
      style={{ width: measures.bulletSize, height: measures.bulletSize }}
    />
  );
}

/** An open task within a checked one looks like any other open task. */
function taskTone(isDone: boolean, tone: ToneClasses): ToneClasses {
  const open = tone.open ?? tone;
  return isDone ? { ...TONES.done, open } : open;
}

/** Draws the blocks of an item. It is a prop, since items may hold lists and the files would import each other. */
type Blocks = ComponentType<{ blocks: readonly Block[] }>;

type ItemProps = { item: ListItem; number?: number; isFirst: boolean; Blocks: Blocks };

const Item = memo(function Item({ item, number, isFirst, Blocks }: ItemProps) {
  const contentId = useId();
  const context = useMarkdownContext();
  const { measures } = context;
  const gap = item.isSpaced ? measures.paragraphGap : measures.itemGap;
  const content = <Blocks blocks={item.blocks} />;
  // Right-to-left text has its marker on the right.
  const isMirrored = isRightToLeft(item.blocks);
  return (
    <View
      className={isMirrored ? "flex-row-reverse" : "flex-row"}
      style={{ marginTop: isFirst ? 0 : gap, gap: measures.markerGap }}
    >
      <View
        className={`justify-center ${isMirrored ? "items-start" : "items-end"}`}
        style={{ width: markerColumnWidth(number, measures), height: measures.lineHeight }}
      >
        <Marker number={number} isDone={item.isDone} isMirrored={isMirrored} nameId={contentId} />
      </View>
      <View id={item.isDone === undefined ? undefined : contentId} className="flex-1">
        {item.isDone === undefined ? (
          content
        ) : (
          <MarkdownProvider value={{ ...context, tone: taskTone(item.isDone, context.tone) }}>
            {content}
          </MarkdownProvider>
        )}
      </View>
    </View>
  );
});

type ListProps = Extract<Block, { kind: "list" }> & { gap: number; Blocks: Blocks };

export function List({ firstNumber, items, gap, Blocks }: ListProps) {
  return (
    <View style={{ marginTop: gap }}>
      <LongColumn
        parts={items}
        draw={(item, index) => (
          <Item
            key={index}
            item={item}
            number={firstNumber === undefined ? undefined : firstNumber + index}
            isFirst={index === 0}
            Blocks={Blocks}
          />
        )}
      />
    </View>
  );
}
