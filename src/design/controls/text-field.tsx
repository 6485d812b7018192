/*
 * Draws a text input with an optional label above it and an error below it. The error also changes
 * the border and is passed on to the input's accessibility props.
 */
import { useId } from "react";
import { View } from "react-native";

import { fieldError } from "@/platform/interaction/accessibility-props";

import { cn } from "../text/cn";
import { Text, TextInput, type TextInputProps } from "../text/text";

/**
 * A field without `label` needs an `aria-label` among its other props, which are spread last and
 * so take effect.
 */
export type TextFieldProps = TextInputProps & {
  label?: string;
  error?: string;
  /** For the field as a whole. */
  className?: string;
};

export function TextField({ label, error, className, multiline, ...props }: TextFieldProps) {
  // Unique for each field, so that several on one screen don't share an id. The input's error
  // props and the error text both use it.
  const errorId = useId();
  return (
    <View className={cn("gap-1.5", className)}>
      {label !== undefined && (
        <Text variant="footnote" weight="medium" tone="muted">
          {label}
        </Text>
      )}
      <TextInput
        variant="callout"
        aria-label={label}
        multiline={multiline}
        className={cn(
          "rounded-xl border bg-background px-3 py-2.5",
          multiline && "min-h-24 align-top web:field-sizing-content web:resize-none",
          error ? "border-destructive" : "border-border focus:border-foreground/40",
        )}
        {...fieldError(error, errorId)}
        {...props}
      />
      {error ? (
        <Text id={errorId} variant="footnote" tone="destructive" accessibilityLiveRegion="polite">
          {error}
        </Text>
      ) : null}
    </View>
  );
}
