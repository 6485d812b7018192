import { StyleSheet, Text, View, type StyleProp, type TextStyle, type ViewStyle } from "react-native";
import { SvgXml } from "react-native-svg";
import { withUniwind } from "uniwind";

import { HorizontalScrollView } from "@/design/lists/horizontal-scroll-view";

import { useFormula, type TypesetFormula } from "../formulas/use-formula";
import { formulaToText } from "../formulas/formula-text";
import { BlockText } from "./block-text";
import { alignToBaseline } from "./baseline";
import { useMarkdownContext, type MarkdownContext } from "./markdown-context";

type DrawingProps = { formula: TypesetFormula; size: number; style?: StyleProp<TextStyle> };

function PlainDrawing({ formula, size, style }: DrawingProps) {
  const color = StyleSheet.flatten(style)?.color ?? "currentColor";
  return (
    // In a browser, the drawing inherits the colour.
    <View style={style as ViewStyle}>
      <SvgXml xml={formula.xml} width={formula.width * size} height={formula.height * size} color={color} />
    </View>
  );
}

/** Takes the text colour of its classes. */
const Drawing = withUniwind(PlainDrawing);

/** A formula wider than this may not fit into a line. */
const NARROWEST_LINE = 200;
/** Leaves room for the full stop behind it. */
const WIDEST = "97%";

type FormulaProps = { text: string; isUnfinished?: boolean };

type InlineFormulaProps = FormulaProps & {
  /** Signs such as brackets and the full stop, which a browser would part from the formula at the end of a line. */
  before: string;
  behind: string;
  context: MarkdownContext;
};

/** A formula within a line, which scrolls sideways where it is wider. */
export function InlineFormula({ text, isUnfinished, before, behind, context }: InlineFormulaProps) {
  const formula = useFormula(text, false, isUnfinished);
  if (!formula) {
    return (
      <>
        {before}
        <Text className="text-muted-foreground">{text}</Text>
        {behind}
      </>
    );
  }
  const size = context.measures.fontSize;
  const place = alignToBaseline(formula.depth * size);
  const isWide = formula.width * size > NARROWEST_LINE;
  const drawing = (
    <View role="img" aria-label={formulaToText(text)} style={isWide ? undefined : place}>
      <Drawing formula={formula} size={size} className={context.tone.text} />
    </View>
  );
  return (
    <Text className="web:whitespace-nowrap">
      {before}
      {isWide ? <HorizontalScrollView style={[place, { maxWidth: WIDEST }]}>{drawing}</HorizontalScrollView> : drawing}
      {behind}
    </Text>
  );
}

/** A formula of its own, which scrolls sideways where it is wider than the text. */
export function BlockFormula({ text, isUnfinished, gap }: FormulaProps & { gap: number }) {
  const { measures, tone } = useMarkdownContext();
  const formula = useFormula(text, true, isUnfinished);
  return (
    <View className="bg-secondary" style={{ marginTop: gap, borderRadius: measures.blockRadius }}>
      {formula ? (
        <HorizontalScrollView
          contentContainerClassName="grow justify-center"
          contentContainerStyle={{ padding: measures.blockPadding }}
        >
          <View role="img" aria-label={formulaToText(text)}>
            <Drawing formula={formula} size={measures.fontSize} className={tone.text} />
          </View>
        </HorizontalScrollView>
      ) : (
        <BlockText
          className={`text-center font-sans text-muted-foreground ${measures.body}`}
          style={{ padding: measures.blockPadding }}
        >
          {text}
        </BlockText>
      )}
    </View>
  );
}
