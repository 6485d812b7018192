import type { ReactNode } from "react";
import { ScrollView, View } from "react-native";
import { KeyboardAvoidingView } from "react-native-keyboard-controller";
import { useSafeAreaInsets } from "react-native-safe-area-context";

import { Button } from "@/design/controls/button";
import { Section } from "@/design/lists/section";
import { Text } from "@/design/text/text";

type DeleteAccountStepProps = {
  title: string;
  subtitle: string;
  actionLabel: string;
  canContinue: boolean;
  onContinue: () => void;
  children: ReactNode;
};

/** The layout of a step: a question, the fields for it in a card, and a button that stays above the keyboard. */
export function DeleteAccountStep({
  title,
  subtitle,
  actionLabel,
  canContinue,
  onContinue,
  children,
}: DeleteAccountStepProps) {
  const { bottom } = useSafeAreaInsets();
  return (
    <View className="flex-1 bg-background">
      {/* The offset removes the button's padding for the system's buttons, which the open keyboard covers. */}
      <KeyboardAvoidingView behavior="padding" automaticOffset keyboardVerticalOffset={-bottom} className="flex-1">
        <ScrollView className="flex-1" contentContainerClassName="pt-2 pb-4" keyboardShouldPersistTaps="handled">
          <View className="mx-5 mb-6 gap-1.5">
            <Text role="heading" variant="title-1" weight="semibold" tone="default">
              {title}
            </Text>
            <Text variant="callout" tone="muted">
              {subtitle}
            </Text>
          </View>
          <Section>{children}</Section>
        </ScrollView>
        <View className="px-5 pt-3 pb-safe-offset-2">
          <Button label={actionLabel} disabled={!canContinue} onPress={onContinue} />
        </View>
      </KeyboardAvoidingView>
    </View>
  );
}
