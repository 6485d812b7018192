import { Image } from "expo-image";
import CircleAlert from "lucide-react-native/icons/circle-alert";
import X from "lucide-react-native/icons/x";
import { useState, type Ref } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import Animated, {
  FadeOut,
  LinearTransition,
  useAnimatedReaction,
  useAnimatedStyle,
  type SharedValue,
} from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";

import type { PendingImage, UploadState } from "@/chat/staged/staged-items";
import { UploadRing } from "@/conversation/upload-ring";
import { useStagedUpload } from "@/conversation/use-staged-upload";
import { IconButton } from "@/design/controls/icon-button";
import { PictureEdge } from "@/design/effects/picture-edge";
import { Icon } from "@/design/text/icon";
import { COMPOSER, COMPOSER_STRIP_HEIGHT } from "@/design/theme/chat-sizes";
import { useText } from "@/i18n";

type AttachmentStripProps = {
  images: readonly PendingImage[];
  /** How far it is open, from 0 to 1. */
  opening: SharedValue<number>;
  /** The photo that is still moving from the attachment panel into the strip. */
  flyingId: string | undefined;
  onRemove: (id: string) => void;
  ref: Ref<View>;
};

const { radius, stripPadding, thumbSize, thumbRadius, thumbGap } = COMPOSER;

const FADE_MS = 150;
const MOVE_MS = 340;

const CORNER = { borderTopLeftRadius: radius - stripPadding, borderTopRightRadius: radius - stripPadding };
const THUMB = { width: thumbSize, height: thumbSize, borderRadius: thumbRadius };
/** The thumbnail's colour until its photo is loaded. */
const PLACEHOLDER = { backgroundColor: "#141414" };

/** The staged photos, along the top of the composer's card. */
export function AttachmentStrip({ images, opening, flyingId, onRemove, ref }: AttachmentStripProps) {
  // The last photos stay visible until the strip has closed.
  const [shown, setShown] = useState(images);
  if (images.length > 0 && images !== shown) setShown(images);
  useAnimatedReaction(
    () => opening.get() === 0,
    (isClosed, wasClosed) => {
      if (isClosed && wasClosed === false) scheduleOnRN(setShown, []);
    },
  );
  const frame = useAnimatedStyle(() => ({ height: opening.get() * COMPOSER_STRIP_HEIGHT }));

  return (
    <Animated.View ref={ref} className="overflow-hidden" style={[CORNER, frame]}>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="always"
        keyboardDismissMode="none"
        style={{ position: "absolute", top: stripPadding, left: 0, right: 0, height: thumbSize }}
        contentContainerStyle={{ paddingHorizontal: stripPadding, gap: thumbGap }}
      >
        {shown.map((image) => (
          <Thumbnail key={image.id} image={image} hidden={image.id === flyingId} onRemove={() => onRemove(image.id)} />
        ))}
      </ScrollView>
    </Animated.View>
  );
}

function Thumbnail({ image, hidden, onRemove }: { image: PendingImage; hidden: boolean; onRemove: () => void }) {
  const t = useText();
  const upload = useStagedUpload(image.id, image.fileName);
  const [isShown, setShown] = useState(false);
  return (
    <Animated.View exiting={FadeOut.duration(FADE_MS)} layout={LinearTransition.duration(MOVE_MS)}>
      <View className="overflow-hidden" style={[THUMB, { opacity: hidden ? 0 : 1 }, !isShown && PLACEHOLDER]}>
        <Image
          source={image.uri}
          recyclingKey={image.id}
          style={StyleSheet.absoluteFill}
          contentFit="cover"
          cachePolicy="memory-disk"
          accessible={false}
          aria-hidden
          onLoad={() => setShown(true)}
        />
        <PictureEdge radius={thumbRadius} />
        {upload && upload.status !== "uploaded" && <UploadOverlay upload={upload} />}
        <IconButton
          icon={X}
          label={t("attachments.strip.remove", { fileName: image.fileName })}
          variant="shade"
          size="xs"
          hitSlop={10}
          className="absolute top-1.5 right-1.5 size-[17px]"
          iconClassName="size-[11px]"
          onPress={onRemove}
        />
      </View>
    </Animated.View>
  );
}

function useUploadLabel({ status, progress }: UploadState): string {
  const t = useText();
  if (status === "failed") return t("attachments.strip.uploadFailed");
  if (progress === null) return t("attachments.strip.uploading");
  return t("attachments.strip.uploadingProgress", { progress: Math.round(progress * 100) });
}

/** Covers a photo until it is uploaded. */
function UploadOverlay({ upload }: { upload: UploadState }) {
  const label = useUploadLabel(upload);
  return (
    <Animated.View
      accessible
      role="img"
      aria-label={label}
      className="absolute inset-0 items-center justify-center bg-black/30"
      pointerEvents="none"
      exiting={FadeOut.duration(FADE_MS)}
    >
      {upload.status === "failed" ? (
        <Icon icon={CircleAlert} className="size-6 text-white" />
      ) : (
        <UploadRing color="white" progress={upload.progress} size={28} strokeWidth={2.5} />
      )}
    </Animated.View>
  );
}
