/*
 * Draws the beginning of a text file as Markdown, as plain monospaced text or as a table. Each
 * view takes the text with its isCut flag, has it cut into pieces or rows by the functions of
 * file-text, and hands these to a FlatList, which mounts them step by step. The table also works
 * out its own width, and scrolls sideways when the window is too narrow for it.
 */
import { FlatList, View } from "react-native";

import { HorizontalScrollView } from "@/design/lists/horizontal-scroll-view";
import { cn } from "@/design/text/cn";
import { Text } from "@/design/text/text";
import { ChatMarkdown } from "@/markdown/chat-markdown";

import { useUsableArea } from "../chat-column";
import { cutMarkdownText, cutPlainText, tableRows, type ShownText } from "./file-text";

/** Lists render only what is near the screen, so that long files open fast. */
const LIST = { initialNumToRender: 4, windowSize: 7, contentContainerClassName: "px-5 pt-4 pb-safe-offset-6" };

/**
 * Pieces are keyed by index, since two pieces can have the same text and their order is fixed.
 * Each one also gets its predecessor as `above`, which is undefined for the first.
 */
export function MarkdownText(file: ShownText) {
  const pieces = cutMarkdownText(file);
  return (
    <FlatList
      {...LIST}
      data={pieces}
      keyExtractor={(_piece, index) => String(index)}
      renderItem={({ item, index }) => (
        <ChatMarkdown isFile above={pieces[index - 1]}>
          {item}
        </ChatMarkdown>
      )}
    />
  );
}

export function PlainText(file: ShownText) {
  return (
    <FlatList
      {...LIST}
      data={cutPlainText(file)}
      keyExtractor={(_piece, index) => String(index)}
      renderItem={({ item }) => (
        <Text variant="footnote" tone="default" className="font-mono" selectable>
          {item}
        </Text>
      )}
    />
  );
}

/**
 * Columns have a fixed width, so the width of the table follows from their number without
 * measuring any text.
 */
const CELL_WIDTH = 128;
const CELL_PADDING = 8;
/** A phone draws this many at once without standing still. */
const CELLS_IN_STEP = 160;
/** The first column begins below the icon in the screen's header. */
const EDGE = 20;

export function TextTable(file: ShownText) {
  const area = useUsableArea();
  // At most 200 rows of at most 100 cells. The rows may differ in length, so the longest one sets
  // the number of columns.
  const rows = tableRows(file);
  const columns = Math.max(...rows.map((row) => row.length));
  // Must agree with the cell widths in TableRow, where the first column is wider by EDGE -
  // CELL_PADDING. Three columns give 3 * 128 + 20 - 8 = 396.
  const width = columns * CELL_WIDTH + EDGE - CELL_PADDING;
  // Keeps the number of cells in a step about the same for any shape: 3 columns give 54 rows, 100
  // columns give 2.
  const rowsInStep = Math.ceil(CELLS_IN_STEP / columns);
  const table = (
    <FlatList
      data={rows}
      initialNumToRender={rowsInStep}
      maxToRenderPerBatch={rowsInStep}
      windowSize={5}
      keyExtractor={(_row, index) => String(index)}
      renderItem={({ item, index }) => <TableRow cells={item} isHeader={index === 0} />}
      style={{ width }}
      contentContainerClassName="pb-safe-offset-6"
    />
  );
  if (width <= area.width) return table;
  return <HorizontalScrollView>{table}</HorizontalScrollView>;
}

/**
 * The first cell is 140 wide with 20 on its left and 8 on its right, which leaves 112 for text, as
 * much as 128 with 8 on both sides leaves in the others.
 */
function TableRow({ cells, isHeader }: { cells: readonly string[]; isHeader: boolean }) {
  return (
    <View className="flex-row">
      {cells.map((cell, column) => (
        <View
          key={column}
          className={cn("border-r border-b border-border py-1.5", isHeader && "bg-muted")}
          style={
            column === 0
              ? { width: CELL_WIDTH + EDGE - CELL_PADDING, paddingLeft: EDGE, paddingRight: CELL_PADDING }
              : { width: CELL_WIDTH, paddingHorizontal: CELL_PADDING }
          }
        >
          <Text
            variant="footnote"
            weight={isHeader ? "semibold" : "regular"}
            tone={isHeader ? "default" : "muted"}
            numberOfLines={1}
          >
            {cell}
          </Text>
        </View>
      ))}
    </View>
  );
}
