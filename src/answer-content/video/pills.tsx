/*
 * Provides the rounded buttons and option chips with which a video's settings are chosen. An
 * option pill shows the current value and reports presses, and the chips show the possible values.
 * None of them keeps state: the parent holds the value and whether the options are open, and
 * passes both down.
 */
import { Pressable, View, type PressableProps } from "react-native";
import Animated, { FadeIn } from "react-native-reanimated";

import { Chip } from "@/design/controls/chip";
import { cn } from "@/design/text/cn";
import { Icon, type IconGlyph } from "@/design/text/icon";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text } from "@/design/text/text";

/**
 * Children are left out because the pill builds its content from the icon and the text.
 */
type PillProps = Omit<PressableProps, "children"> & { icon: IconGlyph; text: string; isHighlighted: boolean };

/**
 * The remaining props are spread last, so a className among them would replace the pill's own
 * classes, not add to them. With Tailwind's default sizes the pill is 32 high, and 6 more above
 * and below make a touch height of 44.
 */
export function Pill({ icon, text, isHighlighted, disabled, ...props }: PillProps) {
  return (
    <Pressable
      aria-disabled={disabled ?? false}
      disabled={disabled}
      hitSlop={{ top: 6, bottom: 6 }}
      className={cn(
        "h-8 flex-row items-center gap-1.5 rounded-full border px-3 active:opacity-70",
        isHighlighted ? "border-foreground/40 bg-accent" : "border-border",
        disabled && "opacity-50",
      )}
      {...props}
    >
      <Icon icon={icon} className="size-3.5 shrink-0 text-muted-foreground" />
      <Text variant="subhead" weight="medium" tone="default" maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}>
        {text}
      </Text>
    </Pressable>
  );
}

export type OptionPillProps = {
  icon: IconGlyph;
  label: string;
  /**
   * The only visible text; the label is heard by screen readers, joined as "label: value".
   */
  value: string;
  expanded: boolean;
  disabled: boolean;
  onToggle: () => void;
};

/** Shows the chosen option, and opens the list of options. */
export function OptionPill({ icon, label, value, expanded, disabled, onToggle }: OptionPillProps) {
  return (
    <Pill
      role="button"
      aria-label={`${label}: ${value}`}
      aria-expanded={expanded}
      icon={icon}
      text={value}
      isHighlighted={expanded}
      disabled={disabled}
      onPress={onToggle}
    />
  );
}

/**
 * Each option is both the key and the text of its chip, so the options must differ from one
 * another. A value that isn't among them leaves no chip selected.
 */
export type OptionChipsProps = { options: readonly string[]; value: string; onSelect: (option: string) => void };

/** The options of an open pill. */
export function OptionChips({ options, value, onSelect }: OptionChipsProps) {
  return (
    <Animated.View entering={FadeIn.duration(140)}>
      <View className="flex-row flex-wrap gap-2">
        {options.map((option) => (
          <Chip key={option} label={option} isSelected={option === value} onPress={() => onSelect(option)} />
        ))}
      </View>
    </Animated.View>
  );
}
