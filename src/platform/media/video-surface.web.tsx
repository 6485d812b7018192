/*
 * Shows a muted, repeating video in the browser's own element and plays it while it is visible.
 * Visibility comes from the parent or from fullscreen and picture-in-picture, and each change of
 * it is passed to one autoplay function, kept in state because it remembers whether to resume.
 */
import { useEffect, useRef, useState } from "react";

import { createAutoplay } from "./video-autoplay";
import type { VideoSurfaceProps } from "./video-surface";

export function VideoSurface({ url, label, isInView, onAspect, onFirstFrame }: VideoSurfaceProps) {
  const element = useRef<HTMLVideoElement>(null);
  const [isDetached, setDetached] = useState(false);
  // In fullscreen or picture-in-picture the video can be watched even when its place in the page
  // is out of view.
  const isVisible = isInView || isDetached;

  useEffect(() => {
    // Set after the element is on the page: a cached video could load before React listens to its events.
    if (element.current) element.current.src = url;
  }, [url]);

  const [autoplay] = useState(createAutoplay);
  useEffect(() => {
    const video = element.current;
    if (!video) return;
    // The state is read when the visibility changes, not when rendering. A video hidden while
    // still loading is paused but not ready, which tells it apart from one that the user paused.
    autoplay(isVisible, {
      isPlaying: !video.paused,
      isReady: video.readyState >= video.HAVE_FUTURE_DATA,
      // Rejects when the video is paused before it has started.
      play: () => void video.play().catch(() => {}),
      pause: () => video.pause(),
    });
  }, [autoplay, isVisible]);

  useEffect(() => {
    const video = element.current;
    if (!video) return;
    // Asks the document instead of trusting the event's name: leaving one of the two modes for the
    // other must not count as being back in the page.
    const update = () =>
      setDetached(document.fullscreenElement === video || document.pictureInPictureElement === video);
    const events = ["fullscreenchange", "enterpictureinpicture", "leavepictureinpicture"];
    for (const event of events) video.addEventListener(event, update);
    return () => {
      for (const event of events) video.removeEventListener(event, update);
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
