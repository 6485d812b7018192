/*
 * Builds the inputs and the failure box of a sign-in form. A field is an input with its error text
 * below, and the password variant wraps it with a button that flips visibility. Text, errors and
 * visibility come in as props and changes go out through callbacks, so the form's state stays with
 * the caller.
 */
import Eye from "lucide-react-native/icons/eye";
import EyeOff from "lucide-react-native/icons/eye-off";
import { useId, type Ref } from "react";
import { View, type TextInput as PlatformTextInput } from "react-native";

import { IconButton } from "@/design/controls/icon-button";
import { cn } from "@/design/text/cn";
import { Text, TextInput, type TextInputProps } from "@/design/text/text";
import { useText } from "@/i18n";
import { fieldError } from "@/platform/interaction/accessibility-props";

type AuthFieldProps = TextInputProps & {
  ref?: Ref<PlatformTextInput>;
  /** For screen readers. */
  label: string;
  /**
   * Only undefined hides the error: an empty string would still render an empty text.
   */
  error: string | undefined;
};

/**
 * `props` is spread last, so a caller's prop wins over the ones set before it. `children` share
 * the inner View with the input, so an absolutely positioned child doesn't move when the error
 * appears.
 */
export function AuthField({ label, error, className, children, ...props }: AuthFieldProps) {
  const errorId = useId();
  return (
    <View className="gap-1.5">
      <View>
        <TextInput
          aria-label={label}
          className={cn("min-h-13 rounded-2xl border border-border bg-card px-4 focus:border-foreground", className)}
          {...fieldError(error, errorId)}
          {...props}
        />
        {children}
      </View>
      {error !== undefined && (
        <Text id={errorId} variant="footnote" tone="destructive" className="px-1" accessibilityLiveRegion="polite">
          {error}
        </Text>
      )}
    </View>
  );
}

type PasswordFieldProps = AuthFieldProps & { isShown: boolean; onToggle: () => void };

/**
 * The right padding keeps typed text from running under the button. A `className` from the caller
 * replaces it.
 */
export function PasswordField({ isShown, onToggle, ...props }: PasswordFieldProps) {
  const t = useText();
  return (
    <AuthField autoCapitalize="none" autoCorrect={false} secureTextEntry={!isShown} className="pr-14" {...props}>
      <IconButton
        icon={isShown ? EyeOff : Eye}
        label={t(isShown ? "auth.hidePassword" : "auth.showPassword")}
        variant="quiet"
        size="lg"
        className="absolute top-1 right-1.5"
        onPress={onToggle}
      />
    </AuthField>
  );
}

/** The error of the last attempt to submit. */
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
