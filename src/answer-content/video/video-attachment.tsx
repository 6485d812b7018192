import { lazy, Suspense, useEffect, useRef, useState, type RefObject } from "react";
import { useWindowDimensions, View } from "react-native";

import { useRowInView } from "@/design/lists/row-visibility";
import { useText } from "@/i18n";
import type { MediaFile } from "@/platform/media-file";

import { useMediaWidth } from "../chat-column";
import { MediaActions } from "../media-actions";
import { addressName, safeFileName } from "../media-name";
import { MediaShimmer } from "../media-skeleton";
import { parseAspectRatio } from "../media-size";

/** The player is loaded with the first video. */
const VideoSurface = lazy(async () => ({ default: (await import("@/platform/video-surface")).VideoSurface }));

const USUAL_ASPECT = 16 / 9;

/** Width by height, by the address. A video that was on screen comes back in its shape. */
const seenAspects = new Map<string, number>();

const EXTENSION = /\.\w{2,5}$/;

export const videoFileOf = (url: string): MediaFile => ({
  name: safeFileName(addressName(url) || "zephal-video", EXTENSION, ".mp4"),
  source: url,
});

/** The header and the composer hide so much of the conversation. */
const HIDDEN_AT_ENDS = 64;
const LOOK_AGAIN_MS = 400;

/** Whether any of a view is on screen. Its row may be there with another part alone, or be longer than the screen. */
function useInView(view: RefObject<View | null>): boolean {
  const isRowInView = useRowInView();
  const { height: windowHeight } = useWindowDimensions();
  const [isSeen, setSeen] = useState(false);
  useEffect(() => {
    if (!isRowInView) return;
    const look = () =>
      view.current?.measureInWindow((_x, top, _width, height) =>
        setSeen(top + height > HIDDEN_AT_ENDS && top < windowHeight - HIDDEN_AT_ENDS),
      );
    look();
    const timer = setInterval(look, LOOK_AGAIN_MS);
    return () => clearInterval(timer);
  }, [isRowInView, view, windowHeight]);
  return isRowInView && isSeen;
}

export type VideoAttachmentProps = {
  url: string;
  /** Such as "16:9": its shape until the video itself tells it. */
  aspectRatio?: string;
};

/** A video in an answer, which plays silently while it is in view. */
export function VideoAttachment({ url, aspectRatio }: VideoAttachmentProps) {
  const t = useText();
  const [ownAspect, setOwnAspect] = useState(() => seenAspects.get(url));
  const box = useRef<View>(null);
  const isInView = useInView(box);
  const [isShown, setShown] = useState(false);
  const aspect = ownAspect ?? parseAspectRatio(aspectRatio) ?? USUAL_ASPECT;
  const width = useMediaWidth(aspect, "video");

  function learn(measured: number) {
    seenAspects.set(url, measured);
    setOwnAspect(measured);
  }

  return (
    <View ref={box} className="my-1 overflow-hidden rounded-2xl bg-muted" style={{ width, height: width / aspect }}>
      <Suspense>
        <VideoSurface
          url={url}
          label={t("composer.video.generatedVideo")}
          isInView={isInView}
          onAspect={learn}
          onFirstFrame={() => setShown(true)}
        />
      </Suspense>
      {isShown ? <MediaActions file={videoFileOf(url)} kind="video" /> : <MediaShimmer />}
    </View>
  );
}
