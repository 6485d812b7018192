import { lazy, Suspense, useEffect, useRef, useState, type RefObject } from "react";
import { useWindowDimensions, View } from "react-native";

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

type Place = "away" | "near" | "inView";

/** The header and the composer hide so much of the conversation. */
const HIDDEN_AT_ENDS = 64;
const LOOK_AGAIN_MS = 400;

/** Where a view stands on the screen: in view with any part of it, or less than a screen away. */
function placeOf(top: number, height: number, windowHeight: number): Place {
  const isWithin = (margin: number) => top + height > -margin && top < windowHeight + margin;
  if (isWithin(-HIDDEN_AT_ENDS)) return "inView";
  return isWithin(windowHeight) ? "near" : "away";
}

/** The row around a view tells too little: it may hold many videos and be longer than the screen. */
function usePlace(view: RefObject<View | null>): Place {
  const windowHeight = useWindowDimensions().height;
  const [place, setPlace] = useState<Place>("away");
  useEffect(() => {
    const look = () =>
      view.current?.measureInWindow((_x, top, _width, height) => setPlace(placeOf(top, height, windowHeight)));
    look();
    const timer = setInterval(look, LOOK_AGAIN_MS);
    return () => clearInterval(timer);
  }, [view, windowHeight]);
  return place;
}

export type VideoAttachmentProps = {
  url: string;
  /** Such as "16:9": its shape until the video itself tells it. */
  aspectRatio?: string;
};

/** A video in an answer, which plays silently while it is in view. */
export function VideoAttachment({ url, aspectRatio }: VideoAttachmentProps) {
  const box = useRef<View>(null);
  const place = usePlace(box);
  const [ownAspect, setOwnAspect] = useState(() => seenAspects.get(url));
  const aspect = ownAspect ?? parseAspectRatio(aspectRatio) ?? USUAL_ASPECT;
  const width = useMediaWidth(aspect, "video");

  function learn(measured: number) {
    seenAspects.set(url, measured);
    setOwnAspect(measured);
  }

  return (
    <View ref={box} className="my-1 overflow-hidden rounded-2xl bg-muted" style={{ width, height: width / aspect }}>
      {place !== "away" && <LoadedVideo url={url} isInView={place === "inView"} onAspect={learn} />}
    </View>
  );
}

type LoadedVideoProps = { url: string; isInView: boolean; onAspect: (aspect: number) => void };

/** A phone can hold only a few videos at once, so those far from the screen have no player. */
function LoadedVideo({ url, isInView, onAspect }: LoadedVideoProps) {
  const t = useText();
  const [isShown, setShown] = useState(false);
  return (
    <>
      <Suspense>
        <VideoSurface
          url={url}
          label={t("composer.video.generatedVideo")}
          isInView={isInView}
          onAspect={onAspect}
          onFirstFrame={() => setShown(true)}
        />
      </Suspense>
      {isShown ? <MediaActions file={videoFileOf(url)} kind="video" /> : <MediaShimmer />}
    </>
  );
}
