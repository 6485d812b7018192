/*
 * Draws a table whose column widths are computed from its texts rather than laid out by the
 * system. The table joins widths, alignments and column names into strings, and each row splits
 * them again, so memoized rows can compare them by value. Body rows go through the long column,
 * which renders them in groups, while the header is drawn directly. A row without column names is
 * the header, and this decides its roles, font and background.
 */
import { memo, useState } from "react";
import { View, type ViewStyle } from "react-native";

import { HorizontalScrollView } from "@/design/lists/horizontal-scroll-view";
import { TABLE_ROLES } from "@/platform/interaction/accessibility-props";

import { isRightToLeft, plainText, type Block, type CellAlignment, type Span, type TableRow } from "../document";
import { BlockText } from "./block-text";
import { createColumnWidths } from "./column-widths";
import { LongColumn } from "./long-column";
import { useMarkdownContext } from "./markdown-context";
import { drawSpans } from "./spans";

const ALIGNMENTS: Record<CellAlignment, string> = { left: "text-left", center: "text-center", right: "text-right" };
/** For right-to-left tables. Android swaps left and right there by itself. */
const MIRRORED: Record<CellAlignment, string> = {
  left: "text-left web:text-right",
  center: "text-center",
  right: "text-right web:text-left",
};

/**
 * With 12 columns the weight is 2, which halves the rows in a group from 24 to 12. Tables with
 * fewer columns than this keep the full group.
 */
const USUAL_COLUMNS = 6;

type CellTextProps = {
  spans: readonly Span[];
  alignment: CellAlignment;
  isMirrored: boolean;
  /** Undefined for the header row. */
  columnName?: string;
};

/** Apart from its cell, so that it isn't rendered again when the column gets wider. */
const CellText = memo(function CellText({ spans, alignment, isMirrored, columnName }: CellTextProps) {
  const context = useMarkdownContext();
  const font = columnName === undefined ? "font-medium" : "font-sans";
  return (
    <BlockText
      spans={spans}
      columnName={columnName}
      isMirrored={isMirrored}
      className={`${context.measures.body} ${context.tone.text} ${font} ${(isMirrored ? MIRRORED : ALIGNMENTS)[alignment]}`}
    >
      {drawSpans(spans, context)}
    </BlockText>
  );
});

type RowProps = {
  row: TableRow;
  widths: string;
  alignments: string;
  isMirrored: boolean;
  /** The names of the columns, one per line. Undefined for the header row. */
  columnNames?: string;
};

/**
 * Spare room is shared in proportion to the widths, so columns line up across rows. Widths of 100
 * and 300 in a table of 600 become 150 and 450. Without shrinking, a table that is too wide
 * scrolls.
 */
const cellStyle = (width: number): ViewStyle => ({ flexBasis: width, flexGrow: width, flexShrink: 0 });

/** Widths, alignments and names are strings, so that `memo` finds them unchanged and doesn't render the row again. */
const Row = memo(function Row({ row, widths, alignments, isMirrored, columnNames }: RowProps) {
  const { cellPadding } = useMarkdownContext().measures;
  // A single empty name still splits into a list with one entry, so the row isn't taken for the
  // header.
  const names = columnNames?.split("\n");
  const columnAlignments = alignments.split(" ") as CellAlignment[];
  const columns = widths.split(" ").map(Number);
  // A short row gets one filler for its missing columns. With widths of 60, 80 and 100 and a
  // single cell, it is 180 wide and grows just as those two columns would.
  const missing = columns.slice(row.cells.length);
  return (
    <View {...TABLE_ROLES.row} className={names ? "flex-row border-t border-border" : "flex-row bg-secondary"}>
      {row.cells.map((spans, column) => (
        <View
          key={column}
          {...TABLE_ROLES[names ? "cell" : "columnheader"]}
          style={[cellStyle(columns[column]!), { paddingHorizontal: cellPadding.x, paddingVertical: cellPadding.y }]}
        >
          <CellText
            spans={spans}
            alignment={columnAlignments[column]!}
            isMirrored={isMirrored}
            columnName={names?.[column]}
          />
        </View>
      ))}
      {missing.length > 0 && (
        <View {...TABLE_ROLES.cell} style={cellStyle(missing.reduce((sum, width) => sum + width))} />
      )}
    </View>
  );
});

/** A table that scrolls sideways if it is wider than the text. */
export function Table({ gap, ...table }: Extract<Block, { kind: "table" }> & { gap: number }) {
  const { alignments, header, rows } = table;
  const { measures } = useMarkdownContext();
  // React calls the creator once when the table mounts and keeps the function it returns, so the
  // same one serves every later render.
  const [findWidths] = useState(createColumnWidths);
  const columns = findWidths(header, rows, measures.characterWidth, measures.cellPadding.x);
  // The draw function below is new at each render, so the groups of rows run again. Equal strings
  // and the same row object are what let a row skip its own render.
  const widths = columns.join(" ");
  const alignmentList = alignments.join(" ");
  // A line break within a name would shift all names after it when the row splits the list.
  const names = header.cells.map((cell) => plainText(cell).replaceAll("\n", " ")).join("\n");
  // The direction is found for the table as a whole, so that header and rows put their columns in
  // the same order.
  const isMirrored = isRightToLeft([table]);
  return (
    <View className="overflow-hidden rounded-[8px] border border-border" style={{ marginTop: gap }}>
      <HorizontalScrollView contentContainerClassName="grow items-start" style={isMirrored && { direction: "rtl" }}>
        <View {...TABLE_ROLES.table} className="grow" style={{ width: columns.reduce((sum, width) => sum + width, 0) }}>
          <Row row={header} widths={widths} alignments={alignmentList} isMirrored={isMirrored} />
          <LongColumn
            parts={rows}
            weight={columns.length / USUAL_COLUMNS}
            draw={(row, index) => (
              <Row
                key={index}
                row={row}
                columnNames={names}
                widths={widths}
                alignments={alignmentList}
                isMirrored={isMirrored}
              />
            )}
          />
        </View>
      </HorizontalScrollView>
    </View>
  );
}
