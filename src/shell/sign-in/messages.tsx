/*
 * Renders error texts for a form, either one message in a tinted box or a list of errors for a
 * single field.
 */
import { View } from "react-native";

import { Text } from "@/design/text/text";

/** What went wrong with the last attempt. */
export function SubmitError({ message }: { message: string | undefined }) {
  if (!message) return null;
  return (
    <View className="rounded-2xl bg-destructive/10 px-4 py-3" aria-live="polite">
      <Text variant="footnote" tone="destructive" className="text-center">
        {message}
      </Text>
    </View>
  );
}

/**
 * Joins the errors into one text, so two of them read "first, second", and takes no space without
 * errors.
 */
export function FieldError({ errors }: { errors: readonly string[] }) {
  if (errors.length === 0) return null;
  return (
    <Text variant="footnote" tone="destructive" className="px-1">
      {errors.join(", ")}
    </Text>
  );
}
