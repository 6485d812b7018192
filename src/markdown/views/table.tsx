import { memo, useState } from "react";
import { View } from "react-native";

import { SideScroll } from "@/design/lists/side-scroll";

import type { Block, CellAlignment, TableRow } from "../document";
import { BlockText } from "./block-text";
import { LongColumn } from "./long-column";
import { useLook } from "./look";
import { drawSpans } from "./spans";
import { createColumnWidths } from "./table-widths";

const ALIGNMENTS: Record<CellAlignment, string> = { left: "text-left", center: "text-center", right: "text-right" };

const USUAL_COLUMNS = 6;

type RowProps = { row: TableRow; widths: string; alignments: string; isHeader?: boolean };

/** Widths and alignments come as texts, so that a row whose values stay the same is not drawn again. */
const Row = memo(function Row({ row, widths, alignments, isHeader = false }: RowProps) {
  const look = useLook();
  const { cellPadding, body } = look.measures;
  const sides = alignments.split(" ") as CellAlignment[];
  return (
    <View className={isHeader ? "flex-row bg-secondary" : "flex-row border-t border-border"}>
      {widths.split(" ").map((width, column) => (
        <View
          key={column}
          style={{
            flexBasis: Number(width),
            flexGrow: Number(width),
            flexShrink: 0,
            paddingHorizontal: cellPadding.x,
            paddingVertical: cellPadding.y,
          }}
        >
          <BlockText
            spans={row.cells[column]}
            className={`${body} ${look.tone.text} ${isHeader ? "font-medium" : "font-sans"} ${ALIGNMENTS[sides[column] ?? "left"]}`}
          >
            {drawSpans(row.cells[column] ?? [], look)}
          </BlockText>
        </View>
      ))}
    </View>
  );
});

/** A table as wide as its texts need; what doesn't fit scrolls sideways. */
export function Table({ alignments, header, rows, gap }: Extract<Block, { kind: "table" }> & { gap: number }) {
  const { measures } = useLook();
  const [findWidths] = useState(createColumnWidths);
  const columns = findWidths(header, rows, measures.characterWidth, measures.cellPadding.x);
  const widths = columns.join(" ");
  const sides = alignments.join(" ");
  return (
    <View className="overflow-hidden rounded-[8px] border border-border" style={{ marginTop: gap }}>
      <SideScroll contentContainerClassName="grow items-start">
        <View className="grow" style={{ width: columns.reduce((sum, width) => sum + width, 0) }}>
          <Row row={header} widths={widths} alignments={sides} isHeader />
          <LongColumn
            parts={rows}
            weight={columns.length / USUAL_COLUMNS}
            draw={(row, index) => <Row key={index} row={row} widths={widths} alignments={sides} />}
          />
        </View>
      </SideScroll>
    </View>
  );
}
