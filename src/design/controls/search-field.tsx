/*
 * Draws a rounded search input with a glyph before it and, once it holds text, a button that
 * empties it. The caller owns the text: typing and clearing both go through `onChangeText`, and
 * the field shows whatever `value` comes back.
 */
import Search from "lucide-react-native/icons/search";
import X from "lucide-react-native/icons/x";
import { Pressable, View } from "react-native";

import { useText } from "@/i18n";

import { cn } from "../text/cn";
import { Icon } from "../text/icon";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, TextInput, type TextInputProps } from "../text/text";

/**
 * `className` is redefined to style the outer container instead of the input, and `placeholder`
 * becomes required because it also names the field.
 */
type SearchFieldProps = Omit<TextInputProps, "className" | "placeholder"> & {
  /** Also what a screen reader calls it. */
  placeholder: string;
  /** For the field as a whole. */
  className?: string;
};

/** Searches the list below it. */
export function SearchField({ placeholder, className, value, onChangeText, ...props }: SearchFieldProps) {
  // Only the clear button's label is translated here; the placeholder arrives as finished text.
  const t = useText();
  return (
    <View className={cn("h-10 flex-row items-center gap-2 rounded-full bg-muted px-3.5", className)}>
      <Icon icon={Search} className="size-4 shrink-0 text-muted-foreground" />
      <TextInput
        variant="subhead"
        role="searchbox"
        aria-label={placeholder}
        placeholder={placeholder}
        autoCorrect={false}
        returnKeyType="search"
        maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}
        className="h-full min-w-0 flex-1 py-0"
        value={value}
        onChangeText={onChangeText}
        {...props}
      />
      {value ? (
        <Pressable role="button" aria-label={t("common.cancel")} hitSlop={12} onPress={() => onChangeText?.("")}>
          <Icon icon={X} className="size-4 text-muted-foreground" />
        </Pressable>
      ) : null}
    </View>
  );
}
