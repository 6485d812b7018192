/*
 * Draws two small buttons over a picture or video and hands their presses, with the file, to
 * useMediaActions. That hook's single status drives both: it picks the button that shows as
 * loading, and turns the save icon into a tick once the file is saved. The kind chooses the labels
 * and the corner.
 */
import Check from "lucide-react-native/icons/check";
import Download from "lucide-react-native/icons/download";
import Share from "lucide-react-native/icons/share-2";
import { View } from "react-native";

import { IconButton } from "@/design/controls/icon-button";
import { cn } from "@/design/text/cn";
import { useText } from "@/i18n";
import type { MediaFile } from "@/platform/media/media-file";

import type { MediaKind } from "./media-size";
import { useMediaActions } from "./use-media-actions";

/**
 * Keys for useText, not the words themselves. A new MediaKind needs an entry here and in PLACES,
 * as both are indexed by kind.
 */
export const MEDIA_LABELS = {
  image: { save: "chat.imageViewer.saveToPhotos", share: "chat.imageViewer.shareImage" },
  video: { save: "composer.video.saveVideo", share: "composer.video.shareVideo" },
} as const;

/** The lower edge of a video belongs to the player's own buttons. */
const PLACES = { image: "bottom-2", video: "top-2" };

/** Save and share, in the corner of a picture or video. */
export function MediaActions({ file, kind }: { file: MediaFile; kind: MediaKind }) {
  const t = useText();
  const { status, save, share } = useMediaActions(kind);
  return (
    <View className={cn("absolute right-2 flex-row gap-1.5", PLACES[kind])}>
      <IconButton
        variant="shade"
        size="sm"
        label={t(MEDIA_LABELS[kind].save)}
        icon={status === "saved" ? Check : Download}
        isLoading={status === "saving"}
        onPress={() => save(file)}
      />
      <IconButton
        variant="shade"
        size="sm"
        label={t(MEDIA_LABELS[kind].share)}
        icon={Share}
        isLoading={status === "sharing"}
        onPress={() => share(file)}
      />
    </View>
  );
}
