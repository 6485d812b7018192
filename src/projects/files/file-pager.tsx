/*
 * Shows a list of files as pages, with the open file's label as the screen title. The open page
 * and the id of its file are kept together in state and compared with the current list on each
 * render, so the view stays with its file when others are added or removed. The measured height
 * and the usable width give each page its size.
 */
import { Stack, useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { View } from "react-native";

import { useUsableArea } from "@/answer-content/chat-column";
import { AttachmentPreview } from "@/answer-content/files/attachment-preview";
import { Pager } from "@/answer-content/pager";
import { attachmentLabel, type Attachment } from "@/api/attachments";
import { Text } from "@/design/text/text";

import { followFile, type OpenFile } from "./open-file";

type FilePagerProps = {
  files: readonly Attachment[];
  /** Shown when the page has no file any more. */
  missing: string;
};

/** One file a page, beginning with the file that the route names. Render it only once the files are loaded. */
export function FilePager({ files, missing }: FilePagerProps) {
  const { index } = useLocalSearchParams<{ index?: string }>();
  const { width } = useUsableArea();
  // Zero until the first layout has been measured.
  const [height, setHeight] = useState(0);
  // Read only on the first render, when an empty list would turn any index into 0. The parameter
  // is text and is forced into range: with three files "7" becomes 2, "-1" becomes 0, and "abc"
  // becomes 0 as well.
  const [open, setOpen] = useState<OpenFile>({
    page: Math.max(0, Math.min(Math.trunc(Number(index)) || 0, files.length - 1)),
  });
  const { page, id } = followFile(files, open);
  // Settles after one extra render, because `followFile` returns its own result unchanged while
  // the list stays the same. A swipe stores a page without an id, and the id is filled in here.
  if (page !== open.page || id !== open.id) setOpen({ page, id });
  const file = files[page];
  if (!file) {
    return (
      <View className="flex-1 items-center justify-center px-8">
        <Text variant="body" tone="muted" className="text-center">
          {missing}
        </Text>
      </View>
    );
  }
  return (
    <View className="flex-1" onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
      <Stack.Screen options={{ title: attachmentLabel(file) }} />
      <Pager
        items={files}
        keyOf={({ id }) => id}
        index={page}
        onIndexChange={(next) => setOpen({ page: next })}
        pageWidth={width}
        renderPage={(attachment) => (
          <View style={{ width, height }}>
            <AttachmentPreview attachment={attachment} isInView={attachment.id === file.id} />
          </View>
        )}
      />
    </View>
  );
}
