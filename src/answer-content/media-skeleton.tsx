import { View } from "react-native";

import { useText } from "@/i18n";

import { useMediaWidth } from "./chat-column";
import { MediaShimmer } from "./media-shimmer";
import { parseAspectRatio, type MediaKind } from "./media-size";

const LOOKS = {
  image: { aspect: 1, margin: 8, label: "chat.generatingImage" },
  video: { aspect: 16 / 9, margin: 4, label: "chat.generatingVideo" },
} as const;

export type MediaSkeletonProps = {
  kind: MediaKind;
  /** Such as "16:9". */
  aspectRatio?: string;
};

/** Stands in an answer for the picture or video that is being made. */
export function MediaSkeleton({ kind, aspectRatio }: MediaSkeletonProps) {
  const t = useText();
  const { aspect: usual, margin, label } = LOOKS[kind];
  const aspect = parseAspectRatio(aspectRatio) ?? usual;
  const width = useMediaWidth(aspect, kind);
  return (
    <View
      accessible
      role="progressbar"
      aria-label={t(label)}
      className="overflow-hidden rounded-2xl"
      style={{ width, height: width / aspect, marginVertical: margin }}
    >
      <MediaShimmer />
    </View>
  );
}
