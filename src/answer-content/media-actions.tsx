import Check from "lucide-react-native/icons/check";
import Download from "lucide-react-native/icons/download";
import Share from "lucide-react-native/icons/share-2";
import { Pressable, View } from "react-native";

import { Spinner } from "@/design/controls/spinner";
import { cn } from "@/design/text/cn";
import { Icon, type IconGlyph } from "@/design/text/icon";
import { useText } from "@/i18n";
import type { MediaFile } from "@/platform/media-file";

import type { MediaKind } from "./media-size";
import { useMediaActions } from "./use-media-actions";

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
      <GlassButton
        label={t(MEDIA_LABELS[kind].save)}
        icon={status === "saved" ? Check : Download}
        isBusy={status === "saving"}
        onPress={() => save(file)}
      />
      <GlassButton
        label={t(MEDIA_LABELS[kind].share)}
        icon={Share}
        isBusy={status === "sharing"}
        onPress={() => share(file)}
      />
    </View>
  );
}

type GlassButtonProps = {
  label: string;
  icon: IconGlyph;
  isBusy: boolean;
  onPress: () => void;
};

/** A button that can stand on any picture. */
function GlassButton({ label, icon, isBusy, onPress }: GlassButtonProps) {
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-busy={isBusy}
      hitSlop={4}
      className="size-8 items-center justify-center rounded-full bg-black/40 active:bg-black/60"
      onPress={onPress}
    >
      {isBusy ? (
        <Spinner className="size-4 border-[1.5px] border-white/30 border-t-white" />
      ) : (
        <Icon icon={icon} className="size-4 text-white" strokeWidth={2} />
      )}
    </Pressable>
  );
}
