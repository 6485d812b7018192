/*
 * Shows the current appearance setting as a row that opens a dialog with one radio button for each
 * setting. The row keeps only whether the dialog is open; the setting belongs to the caller, who
 * gets a new one through `onChange`. Choosing, cancelling and dismissing all close the dialog by
 * the same state.
 */
import { useState } from "react";
import { Pressable, View } from "react-native";

import { useText } from "@/i18n";
import { hapticSelect } from "@/utils/haptics";

import { Row } from "../lists/row";
import { cn } from "../text/cn";
import { Text } from "../text/text";
import { APPEARANCES, type AppearanceSetting } from "../theme/appearance";
import { DIALOG_ENTER_MS, DIALOG_LEAVE_MS, DialogFrame } from "./dialog-frame";
import { usePresence } from "./presence";

export type AppearanceRowProps = {
  value: AppearanceSetting;
  onChange: (value: AppearanceSetting) => void;
};

export function AppearanceRow({ value, onChange }: AppearanceRowProps) {
  const t = useText();
  const [isOpen, setOpen] = useState(false);
  // The dialog is mounted by `isPresent`, not by `isOpen`, so closing leaves the moment of its
  // removal to usePresence. Mounting it by `isOpen` would remove it at once, with no time for
  // `progress` to animate its leaving.
  const { isPresent, isLeaving, progress } = usePresence(null, isOpen, DIALOG_ENTER_MS, DIALOG_LEAVE_MS);

  // Choosing applies at once, so the dialog needs no button to confirm and offers only one to
  // cancel.
  function choose(setting: AppearanceSetting) {
    setOpen(false);
    // Picking the current setting again only closes the dialog, without haptics or a call to
    // `onChange`.
    if (setting === value) return;
    hapticSelect();
    onChange(setting);
  }

  return (
    <>
      <Row
        label={t("appearance.title")}
        value={t(`appearance.${value}`)}
        aria-label={`${t("appearance.title")}, ${t(`appearance.${value}`)}`}
        onPress={() => setOpen(true)}
      />
      {isPresent && (
        <DialogFrame
          title={t("appearance.title")}
          progress={progress}
          isLeaving={isLeaving}
          onDismiss={() => setOpen(false)}
          buttons={[{ label: t("common.cancel"), onPress: () => setOpen(false) }]}
        >
          <View role="radiogroup" aria-label={t("appearance.title")} className="-mx-3 pt-1">
            {APPEARANCES.map((setting) => (
              <Choice
                key={setting}
                label={t(`appearance.${setting}`)}
                isChosen={setting === value}
                onPress={() => choose(setting)}
              />
            ))}
          </View>
        </DialogFrame>
      )}
    </>
  );
}

/**
 * One radio button, drawn as a ring with a dot when chosen. It holds no state, so exactly the
 * choice that equals the row's `value` is marked, and the mark moves when the caller passes
 * another.
 */
function Choice({ label, isChosen, onPress }: { label: string; isChosen: boolean; onPress: () => void }) {
  return (
    <Pressable
      role="radio"
      aria-label={label}
      aria-checked={isChosen}
      onPress={onPress}
      className="min-h-12 flex-row items-center gap-3 rounded-xl px-3 py-1 active:bg-accent"
    >
      <View
        className={cn(
          "size-5 items-center justify-center rounded-full border-2",
          isChosen ? "border-foreground" : "border-muted-foreground",
        )}
      >
        {isChosen && <View className="size-2.5 rounded-full bg-foreground" />}
      </View>
      <Text variant="body" tone="default" className="shrink">
        {label}
      </Text>
    </Pressable>
  );
}
