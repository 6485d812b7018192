import { useIsFocused } from "expo-router";
import { useState } from "react";

import type { Attachment } from "@/api/attachments";
import { useBackPress } from "@/platform/interaction/back-press";

type SelectionOptions = {
  /** The files on screen. A selected file that a filter hides, or that was deleted, no longer counts as selected. */
  attachments: readonly Attachment[];
  isDeleting: boolean;
  onDelete: (ids: readonly string[]) => void;
};

/** The files that the user selects to delete them together. */
export function useAttachmentSelection({ attachments, isDeleting, onDelete }: SelectionOptions) {
  const [chosen, setChosen] = useState<readonly string[]>([]);
  const [isConfirming, setConfirming] = useState(false);
  const selected = chosen.filter((id) => attachments.some((attachment) => attachment.id === id));
  const clear = () => setChosen([]);
  useBackPress(useIsFocused() && selected.length > 0, clear);

  return {
    selected,
    isSelecting: selected.length > 0,
    isConfirming: isConfirming && selected.length > 0,
    isDeleting,
    toggle: (id: string) =>
      setChosen(selected.includes(id) ? selected.filter((other) => other !== id) : [...selected, id]),
    clear,
    confirmDelete: () => setConfirming(true),
    cancelDelete: () => setConfirming(false),
    remove(): void {
      setConfirming(false);
      onDelete(selected);
    },
  };
}

export type AttachmentSelection = ReturnType<typeof useAttachmentSelection>;
