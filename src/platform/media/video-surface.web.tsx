import { useEffect, useRef, useState } from "react";

import { createPlayback } from "./video-playback";
import type { VideoSurfaceProps } from "./video-surface";

export function VideoSurface({ url, label, isInView, onAspect, onFirstFrame }: VideoSurfaceProps) {
  const element = useRef<HTMLVideoElement>(null);
  const [isApart, setApart] = useState(false);
  const isSeen = isInView || isApart;

  useEffect(() => {
    // Not before it is on the page: nobody would hear a quick video tell that it has loaded.
    if (element.current) element.current.src = url;
  }, [url]);

  const [follow] = useState(createPlayback);
  useEffect(() => {
    const video = element.current;
    if (!video) return;
    follow(isSeen, {
      isPlaying: !video.paused,
      isReady: video.readyState >= video.HAVE_FUTURE_DATA,
      // A pause before the video has begun breaks the promise.
      play: () => void video.play().catch(() => {}),
      pause: () => video.pause(),
    });
  }, [follow, isSeen]);

  useEffect(() => {
    const video = element.current;
    if (!video) return;
    const notice = () => setApart(document.fullscreenElement === video || document.pictureInPictureElement === video);
    const events = ["fullscreenchange", "enterpictureinpicture", "leavepictureinpicture"];
    for (const event of events) video.addEventListener(event, notice);
    return () => {
      for (const event of events) video.removeEventListener(event, notice);
    };
  }, []);

  return (
    <video
      ref={element}
      aria-label={label}
      controls
      muted
      loop
      playsInline
      preload="metadata"
      style={{ width: "100%", height: "100%", objectFit: "contain" }}
      onLoadedMetadata={({ currentTarget: { videoWidth, videoHeight } }) => {
        if (videoWidth && videoHeight) onAspect(videoWidth / videoHeight);
      }}
      onLoadedData={onFirstFrame}
    />
  );
}
