import { StyleSheet, Text, View, type StyleProp, type TextStyle, type ViewStyle } from "react-native";
import { SvgXml } from "react-native-svg";
import { withUniwind } from "uniwind";

import { HorizontalScrollView } from "@/design/lists/horizontal-scroll-view";

import { LEFT_TO_RIGHT } from "../code/left-to-right";
import { arrivingFormulaToText, formulaToText } from "../formulas/formula-text";
import type { TypesetFormula } from "../formulas/typeset";
import { useFormula } from "../formulas/use-formula";
import { alignToBaseline } from "./baseline";
import { BlockText } from "./block-text";
import { CopiedText } from "./copied-text";
import { useMarkdownContext, type MarkdownContext, type ToneClasses } from "./markdown-context";

type FormulaSvgProps = { xml: string; width: number; height: number; style?: StyleProp<TextStyle> };

function UnstyledSvg({ xml, width, height, style }: FormulaSvgProps) {
  const color = StyleSheet.flatten(style)?.color ?? "currentColor";
  return (
    // In a browser, the drawing inherits the colour.
    <View style={style as ViewStyle}>
      <SvgXml xml={xml} override={{ width, height, color }} />
    </View>
  );
}

/** Draws the formula in the text colour of `className`. */
const FormulaSvg = withUniwind(UnstyledSvg);

type DrawingProps = {
  text: string;
  formula: TypesetFormula;
  /** Until then it only takes up its space. */
  isDrawn: boolean;
  fontSize: number;
  tone: ToneClasses;
  style?: ViewStyle;
};

function Drawing({ text, formula, isDrawn, fontSize, tone, style }: DrawingProps) {
  const label = formulaToText(text);
  const size = { width: formula.width * fontSize, height: formula.height * fontSize };
  return (
    <View role="img" aria-label={label} style={[style, size]}>
      {/* With a drawing that takes up space, a browser would copy a line break before the formula. */}
      {isDrawn && <FormulaSvg xml={formula.xml} {...size} className={`web:absolute ${tone.text}`} />}
      <CopiedText>{label}</CopiedText>
    </View>
  );
}

/** Wider formulas may not fit into a line, so they can scroll. */
const WIDEST_INLINE = 200;
/** Leaves room for a full stop after it. */
const MAX_WIDTH = "97%";

/** A formula that is still arriving or waits to be drawn shows as plain text, and one that can't be drawn as TeX. */
function undrawnText(tex: string, formula: null | undefined, isUnfinished = false): string {
  if (isUnfinished) return arrivingFormulaToText(tex);
  return formula === null ? tex : formulaToText(tex);
}

type FormulaProps = { text: string; isUnfinished?: boolean };

type InlineFormulaProps = FormulaProps & {
  /** Punctuation next to the formula. Drawn with it, it can't move to another line in a browser. */
  before: string;
  after: string;
  context: MarkdownContext;
};

/** A formula within a line of text. */
export function InlineFormula({ text, isUnfinished, before, after, context }: InlineFormulaProps) {
  const { formula, isDrawn } = useFormula(text, false, isUnfinished);
  if (!formula) {
    return (
      <>
        {before}
        <Text {...LEFT_TO_RIGHT} className="text-muted-foreground">
          {undrawnText(text, formula, isUnfinished)}
        </Text>
        {after}
      </>
    );
  }
  const size = context.measures.fontSize;
  const place = alignToBaseline(formula.depth * size);
  const isWide = formula.width * size > WIDEST_INLINE;
  const drawing = (
    <Drawing
      text={text}
      formula={formula}
      isDrawn={isDrawn}
      fontSize={size}
      tone={context.tone}
      style={isWide ? undefined : place}
    />
  );
  return (
    <Text className="web:whitespace-nowrap">
      {before}
      {isWide ? (
        <HorizontalScrollView style={[place, { maxWidth: MAX_WIDTH }]}>{drawing}</HorizontalScrollView>
      ) : (
        drawing
      )}
      {after}
    </Text>
  );
}

/** A formula as a block. If it is wider than the text, it scrolls sideways. */
export function BlockFormula({ text, isUnfinished, gap }: FormulaProps & { gap: number }) {
  const { measures, tone } = useMarkdownContext();
  const { formula, isDrawn } = useFormula(text, true, isUnfinished);
  // Never lower than a line of text, so that what follows doesn't move when the formula is drawn.
  const room = { padding: measures.blockPadding, minHeight: measures.lineHeight + 2 * measures.blockPadding };
  return (
    <View className="bg-secondary" style={{ marginTop: gap, borderRadius: measures.blockRadius }}>
      {formula ? (
        <HorizontalScrollView contentContainerClassName="grow items-center justify-center" contentContainerStyle={room}>
          <Drawing text={text} formula={formula} isDrawn={isDrawn} fontSize={measures.fontSize} tone={tone} />
        </HorizontalScrollView>
      ) : (
        <BlockText className={`text-center font-sans text-muted-foreground ${measures.body}`} style={room}>
          {undrawnText(text, formula, isUnfinished)}
        </BlockText>
      )}
    </View>
  );
}
