/*
 * Draws the control that floats at the bottom of a file grid, in one of three forms. Selecting
 * files takes precedence, then a running upload, and otherwise the add button is shown. Which form
 * applies comes from the props; the only state kept here is whether the dock has appeared yet and
 * where the add menu is anchored.
 */
import { useState } from "react";
import { View } from "react-native";

import { IconButton } from "@/design/controls/icon-button";
import { Spinner } from "@/design/controls/spinner";
import { HeaderButton } from "@/design/header/header-button";
import { ICONS } from "@/design/header/icons";
import { isDrawerIdle, useDrawer } from "@/design/panels/drawer-state";
import { HoldMenu, readPress, type HoldMenuAnchor } from "@/design/panels/hold-menu";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

type AttachmentDockProps = {
  /** Tells users of a screen reader what the add button adds to. */
  screenTitle: string;
  /**
   * How many files are selected, read only by the selection bar.
   */
  count: number;
  /**
   * Puts a spinner in place of the add button, so no further file can be picked from here
   * meanwhile.
   */
  isBusy: boolean;
  isDeleting: boolean;
  isSelecting: boolean;
  onCancel: () => void;
  onDelete: () => void;
  onPickFile: () => void;
  onPickPhoto: () => void;
};

/** Floats over the grid. Adds files or, while some are selected, counts and deletes those. */
export function AttachmentDock(props: AttachmentDockProps) {
  const isIdle = useDrawer(isDrawerIdle);
  // Hidden until the drawer that led here has closed. Opening the drawer again doesn't hide it.
  const [isShown, setShown] = useState(isIdle);
  // Setting state while rendering makes React render again at once. The check of `isShown` ends
  // this after one round, and since nothing sets it back to false, the dock stays once it has
  // appeared.
  if (isIdle && !isShown) setShown(true);
  if (!isShown) return null;
  // With "box-none" the container itself takes no touches, so tiles beside the control can still
  // be pressed.
  return (
    <View pointerEvents="box-none" className="absolute inset-x-4 bottom-safe-offset-4 items-end">
      {props.isSelecting ? <SelectionBar {...props} /> : props.isBusy ? <Busy /> : <AddButton {...props} />}
    </View>
  );
}

/**
 * Only the delete button is blocked during a deletion. The live region has a screen reader
 * announce the new count after each change.
 */
function SelectionBar({ count, isDeleting, onCancel, onDelete }: AttachmentDockProps) {
  const t = useText();
  return (
    <View className="h-14 flex-row items-center gap-4 self-center rounded-full border border-border bg-card px-4 shadow-float">
      <HeaderButton icon={ICONS.close} label={t("common.cancel")} onPress={onCancel} />
      <Text variant="subhead" tone="default" accessibilityLiveRegion="polite">
        {t("attachments.dock.selected", { count })}
      </Text>
      <HeaderButton icon={ICONS.delete} label={t("common.delete")} disabled={isDeleting} onPress={onDelete} />
    </View>
  );
}

/**
 * Has the size of the add button that it replaces, so the two swap without a jump.
 */
const Busy = () => (
  <View className="size-14 items-center justify-center rounded-full bg-muted shadow-float">
    <Spinner />
  </View>
);

/**
 * The anchor doubles as the open state: null means closed, and a press stores the place where the
 * menu opens.
 */
function AddButton({ screenTitle, onPickFile, onPickPhoto }: AttachmentDockProps) {
  const t = useText();
  const [menu, setMenu] = useState<HoldMenuAnchor | null>(null);
  const [photo, file] = [t("attachments.photo"), t("attachments.file")];
  return (
    <>
      <IconButton
        icon={ICONS.add}
        label={`${screenTitle}: ${photo}, ${file}`}
        size="xl"
        aria-haspopup="menu"
        className="size-14 shadow-float"
        onPress={(event) => setMenu(readPress(event))}
      />
      <HoldMenu
        anchor={menu}
        rows={[
          { icon: "photo", label: photo, onPress: onPickPhoto },
          { icon: "file", label: file, onPress: onPickFile },
        ]}
        onClose={() => setMenu(null)}
      />
    </>
  );
}
