import { useEventListener } from "expo";
import { useVideoPlayer, VideoView, type VideoPlayer, type VideoTrack } from "expo-video";
import { useEffect, useState } from "react";

import { watchAppInFront } from "../device/app-in-front";
import { createAutoplay } from "./video-autoplay";

export type VideoSurfaceProps = {
  /** Can't be changed while the view is mounted. */
  url: string;
  label: string;
  /** The video plays while this is true, and also in fullscreen or picture-in-picture. */
  isInView: boolean;
  /** Called with width / height as soon as they are known. */
  onAspect: (aspect: number) => void;
  onFirstFrame: () => void;
};

/**
 * Lets the player pause when the app goes to the background. It would stay paused afterwards, so this is only for
 * fullscreen, where `VideoSurface` doesn't pause and resume the video itself.
 */
function setPausedBySystem(player: VideoPlayer, isPaused: boolean) {
  player.staysActiveInBackground = !isPaused;
}

/** A muted video that repeats, with the system's controls, as large as its parent. */
export function VideoSurface({ url, label, isInView, onAspect, onFirstFrame }: VideoSurfaceProps) {
  const player = useVideoPlayer(url, (created) => {
    created.muted = true;
    created.loop = true;
  });
  const [isFullscreen, setFullscreen] = useState(false);
  const [isAppInFront, setAppInFront] = useState(true);
  useEffect(() => watchAppInFront(setAppInFront), []);
  const isVisible = (isInView && isAppInFront) || isFullscreen;

  useEffect(() => setPausedBySystem(player, isFullscreen), [isFullscreen, player]);

  const [autoplay] = useState(createAutoplay);
  useEffect(() => {
    autoplay(isVisible, {
      isPlaying: player.playing,
      isReady: player.status === "readyToPlay",
      play: () => player.play(),
      pause: () => player.pause(),
    });
  }, [autoplay, isVisible, player]);

  function reportAspect(track: VideoTrack | null) {
    const { width = 0, height = 0 } = track?.size ?? {};
    if (width && height) onAspect(width / height);
  }
  useEventListener(player, "statusChange", ({ status }) => status === "readyToPlay" && reportAspect(player.videoTrack));
  useEventListener(player, "videoTrackChange", ({ videoTrack }) => reportAspect(videoTrack));

  return (
    <VideoView
      player={player}
      style={{ width: "100%", height: "100%" }}
      // Native views ignore aria-label.
      {...{ accessibilityLabel: label }}
      contentFit="contain"
      // A surface view would ignore rounded corners and lag behind in a scrolled list.
      surfaceType="textureView"
      fullscreenOptions={{ enable: true }}
      onFirstFrameRender={() => {
        // The player may have become ready before the listeners above were added.
        reportAspect(player.videoTrack);
        onFirstFrame();
      }}
      onFullscreenEnter={() => setFullscreen(true)}
      onFullscreenExit={() => setFullscreen(false)}
    />
  );
}
