/*
 * Shows pending uploads and stored attachments in one paged grid, and connects it with the dock
 * and the deletion dialog. The state lives in the `uploads` and `selection` objects that the
 * caller passes in; presses are turned into calls of their methods. Holding a tile toggles it, and
 * while files are selected a press does the same. Deleting takes two steps: the dock only asks for
 * confirmation, and the dialog then starts the removal.
 */
import type { ComponentProps } from "react";
import { View } from "react-native";

import { useUsableArea } from "@/answer-content/chat-column";
import type { Attachment } from "@/api/attachments";
import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { PagedList } from "@/design/lists/paged-list";
import { useText } from "@/i18n";

import { AttachmentCard, PendingAttachmentCard } from "./attachment-cards";
import { AttachmentDock } from "./attachment-dock";
import { gridGeometry } from "./grid-geometry";
import type { AttachmentSelection } from "./selection";
import type { AttachmentUploads, LibraryUpload } from "./uploads";

/**
 * The variants have no tag, so `renderItem` tells them apart by the presence of `pending`.
 */
type GridItem = { key: string; pending: LibraryUpload } | { key: string; attachment: Attachment };

/**
 * The picked props go to PagedList unchanged.
 */
type AttachmentGridProps = Pick<
  ComponentProps<typeof PagedList<GridItem>>,
  "query" | "queryKey" | "failure" | "empty" | "ListHeaderComponent"
> & {
  attachments: readonly Attachment[];
  /** Tells users of a screen reader what the add button adds to. */
  screenTitle: string;
  uploads: AttachmentUploads;
  selection: AttachmentSelection;
  /** Nothing can be added, selected or deleted. */
  readOnly?: boolean;
  /**
   * Called only while no files are being selected.
   */
  onOpen: (attachment: Attachment) => void;
  deleteTitle: string;
  deleteMessage: (count: number) => string;
};

/** The files of the vault or of a project. Files that are being uploaded come first. */
export function AttachmentGrid({
  attachments,
  screenTitle,
  uploads,
  selection,
  readOnly = false,
  onOpen,
  deleteTitle,
  deleteMessage,
  ...list
}: AttachmentGridProps) {
  const t = useText();
  // The tile width already allows for margins and gaps, so the padding and gap classes of the list
  // below must agree with those in `gridGeometry`. A usable width of 360 gives two columns of 158.
  const { columns, tileWidth } = gridGeometry(useUsableArea().width);
  // Being read-only wins over an existing selection, for example when the right to change files is
  // lost meanwhile.
  const isSelecting = selection.isSelecting && !readOnly;
  // The prefix keeps the key of an upload apart from the attachment ids, since keys must be unique
  // across the whole list.
  const items: GridItem[] = [
    ...uploads.pending.map((pending) => ({ key: `pending:${pending.id}`, pending })),
    ...attachments.map((attachment) => ({ key: attachment.id, attachment })),
  ];

  function renderItem({ item }: { item: GridItem }) {
    if ("pending" in item) {
      return (
        <PendingAttachmentCard
          pending={item.pending}
          width={tileWidth}
          onRetry={() => uploads.retry(item.pending)}
          onRemove={() => uploads.remove(item.pending)}
        />
      );
    }
    const { attachment } = item;
    const isSelected = selection.selected.includes(attachment.id);
    const toggle = () => selection.toggle(attachment.id);
    // `isDeleting` is one flag for the whole selection, so it is combined with `isSelected` to dim
    // just the affected tiles.
    return (
      <AttachmentCard
        attachment={attachment}
        width={tileWidth}
        isDeleting={isSelected && selection.isDeleting}
        selected={isSelecting ? isSelected : undefined}
        onPress={isSelecting ? toggle : () => onOpen(attachment)}
        onHold={readOnly ? undefined : toggle}
      />
    );
  }

  // The dialog stays mounted while hidden, so `deleteMessage` is also called with a count of 0 and
  // has to cope with it.
  return (
    <View className="flex-1">
      <PagedList
        // A FlatList can't change its number of columns.
        key={columns}
        numColumns={columns}
        columnWrapperClassName="gap-3 px-4"
        contentContainerClassName="gap-3 pb-safe-offset-28"
        items={items}
        keyExtractor={({ key }) => key}
        renderItem={renderItem}
        {...list}
      />
      {!readOnly && (
        <AttachmentDock
          screenTitle={screenTitle}
          count={selection.selected.length}
          isBusy={uploads.isUploading}
          isDeleting={selection.isDeleting}
          isSelecting={isSelecting}
          onCancel={selection.clear}
          onDelete={selection.confirmDelete}
          onPickFile={() => void uploads.pickFile()}
          onPickPhoto={() => void uploads.pickPhoto()}
        />
      )}
      <ConfirmDialog
        visible={selection.isConfirming}
        destructive
        title={deleteTitle}
        message={deleteMessage(selection.selected.length)}
        confirmLabel={t("common.delete")}
        onConfirm={selection.remove}
        onCancel={selection.cancelDelete}
      />
    </View>
  );
}
