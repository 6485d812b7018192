/*
 * Offers the symbols in a row that scrolls sideways and reports the one tapped. It keeps no choice
 * of its own: the mark moves only when the caller passes the new symbol back as `value`.
 */
import { Pressable, ScrollView } from "react-native";

import { cn } from "@/design/text/cn";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { hapticTap } from "@/utils/haptics";
import { selectedState } from "@/platform/interaction/accessibility-props";

import { PROJECT_SYMBOLS } from "../project-symbols";

type SymbolPickerProps = {
  /**
   * Undefined marks none of them.
   */
  value: string | undefined;
  /** The project's saved symbol. If it isn't one of the usual ones, it is offered before them. */
  stored: string | undefined;
  /**
   * Blocks taps, and with them the haptic feedback.
   */
  isDisabled: boolean;
  onChange: (symbol: string) => void;
};

export function SymbolPicker({ value, stored, isDisabled, onChange }: SymbolPickerProps) {
  const t = useText();
  const offered: readonly string[] = PROJECT_SYMBOLS;
  // A saved symbol that is among the usual ones isn't added again, as two buttons would then share
  // a key. The row depends on `stored` and not on `value`, so no symbol moves or vanishes when
  // another is chosen.
  const symbols = stored && !offered.includes(stored) ? [stored, ...offered] : offered;

  function choose(symbol: string) {
    hapticTap();
    onChange(symbol);
  }

  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      className="-mx-5 grow-0"
      contentContainerClassName="gap-2 px-5"
    >
      {symbols.map((symbol) => (
        <Pressable
          key={symbol}
          role="button"
          aria-label={t("projects.form.useSymbol", { symbol })}
          {...selectedState(symbol === value)}
          disabled={isDisabled}
          className={cn(
            "size-11 items-center justify-center rounded-xl active:opacity-70",
            symbol === value ? "bg-foreground" : "bg-muted",
          )}
          onPress={() => choose(symbol)}
        >
          <Text variant="title-2" tone={symbol === value ? "inverse" : "default"} allowFontScaling={false}>
            {symbol}
          </Text>
        </Pressable>
      ))}
    </ScrollView>
  );
}
