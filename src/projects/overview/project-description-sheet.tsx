/*
 * Shows a project's whole description in a half-height sheet, which the parent opens and closes
 * through isPresented and onDismiss.
 */
import { ScrollView } from "react-native";

import { BottomSheet } from "@/design/dialogs/bottom-sheet";
import { Text } from "@/design/text/text";

type ProjectDescriptionSheetProps = {
  name: string;
  description: string;
  isPresented: boolean;
  onDismiss: () => void;
};

export function ProjectDescriptionSheet({ name, description, isPresented, onDismiss }: ProjectDescriptionSheetProps) {
  // The name labels the sheet and is repeated as a heading, cut after two lines. The description
  // has no such limit, so it sits in a scroll view.
  return (
    <BottomSheet isOpen={isPresented} size="half" label={name} onClose={onDismiss}>
      <ScrollView
        className="flex-1"
        contentContainerClassName="gap-3 px-5 pt-3 pb-safe-offset-4"
        overScrollMode="never"
      >
        <Text variant="body" weight="semibold" tone="default" role="heading" numberOfLines={2}>
          {name}
        </Text>
        <Text variant="callout" tone="muted">
          {description}
        </Text>
      </ScrollView>
    </BottomSheet>
  );
}
