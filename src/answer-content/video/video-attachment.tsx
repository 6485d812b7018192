import { Suspense, useRef, useState } from "react";
import { View } from "react-native";

import { useText } from "@/i18n";
import type { MediaFile } from "@/platform/media/media-file";
import { lazyView } from "@/utils/lazy-view";
import { useLoadAttempt } from "@/utils/use-load-attempt";

import { useMediaWidth } from "../chat-column";
import { MediaActions } from "../media-actions";
import { addressName, safeFileName } from "../media-name";
import { MediaShimmer } from "../media-skeleton";
import { parseAspectRatio } from "../media-size";
import { useScreenPlace, visibleShare } from "../screen-place";

/** The player is loaded with the first video. */
const VideoSurface = lazyView(async () => (await import("@/platform/media/video-surface")).VideoSurface);

const USUAL_ASPECT = 16 / 9;

/** Width by height, by address. Lets a video that comes back on screen have its size before it has loaded again. */
const knownAspects = new Map<string, number>();

const EXTENSION = /\.\w{2,5}$/;

export const videoFileOf = (url: string): MediaFile => ({
  name: safeFileName(addressName(url) || "zephal-video", EXTENSION, ".mp4"),
  source: url,
});

type Place = "away" | "near" | "inView";

/** "inView" if any part of it is visible, "near" if it is less than a screen away. */
function placeOf(top: number, height: number, windowHeight: number): Place {
  if (visibleShare(top, height, windowHeight) > 0) return "inView";
  return top + height > -windowHeight && top < 2 * windowHeight ? "near" : "away";
}

export type VideoAttachmentProps = {
  url: string;
  /** Such as "16:9". Used until the video has loaded. */
  aspectRatio?: string;
};

/** A video in an answer, which plays silently while it is in view. */
export function VideoAttachment({ url, aspectRatio }: VideoAttachmentProps) {
  const box = useRef<View>(null);
  const place = useScreenPlace(box, placeOf) ?? "away";
  const [ownAspect, setOwnAspect] = useState(() => knownAspects.get(url));
  const aspect = ownAspect ?? parseAspectRatio(aspectRatio) ?? USUAL_ASPECT;
  const width = useMediaWidth(aspect, "video");

  function rememberAspect(measured: number) {
    knownAspects.set(url, measured);
    setOwnAspect(measured);
  }

  return (
    <View ref={box} className="my-1 overflow-hidden rounded-2xl bg-muted" style={{ width, height: width / aspect }}>
      {place !== "away" && <LoadedVideo url={url} isInView={place === "inView"} onAspect={rememberAspect} />}
    </View>
  );
}

type LoadedVideoProps = { url: string; isInView: boolean; onAspect: (aspect: number) => void };

/** A phone can hold only a few videos at once, so those far from the screen have no player. */
function LoadedVideo({ url, isInView, onAspect }: LoadedVideoProps) {
  const t = useText();
  const { attempt, isMissing, settle } = useLoadAttempt(true);
  return (
    <>
      <Suspense>
        <VideoSurface
          key={attempt}
          url={url}
          label={t("composer.video.generatedVideo")}
          isInView={isInView}
          onAspect={onAspect}
          onFirstFrame={() => settle("loaded")}
        />
      </Suspense>
      <MediaShimmer isLoading={isMissing} />
      {!isMissing && <MediaActions file={videoFileOf(url)} kind="video" />}
    </>
  );
}
