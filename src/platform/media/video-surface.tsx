import { useEventListener } from "expo";
import { useVideoPlayer, VideoView, type VideoPlayer, type VideoTrack } from "expo-video";
import { useEffect, useState } from "react";

import { watchAppInFront } from "../device/app-in-front";
import { createPlayback } from "./video-playback";

export type VideoSurfaceProps = {
  /** For as long as the view lives. */
  url: string;
  label: string;
  /** It plays while it is in view, and also while it fills the screen or has a window of its own. */
  isInView: boolean;
  /** Tells its width by its height as soon as they are known. */
  onAspect: (aspect: number) => void;
  onFirstFrame: () => void;
};

/**
 * What the system pauses when the app is left stays paused. Only fullscreen is a screen of its own, which nobody else
 * tells to be left.
 */
function setPausedBySystem(player: VideoPlayer, isPaused: boolean) {
  player.staysActiveInBackground = !isPaused;
}

/** A silent loop with the system's own controls; fills its parent. */
export function VideoSurface({ url, label, isInView, onAspect, onFirstFrame }: VideoSurfaceProps) {
  const player = useVideoPlayer(url, (created) => {
    created.muted = true;
    created.loop = true;
  });
  const [isFullscreen, setFullscreen] = useState(false);
  const [isAppInFront, setAppInFront] = useState(true);
  useEffect(() => watchAppInFront(setAppInFront), []);
  const isSeen = (isInView && isAppInFront) || isFullscreen;

  useEffect(() => setPausedBySystem(player, isFullscreen), [isFullscreen, player]);

  const [follow] = useState(createPlayback);
  useEffect(() => {
    follow(isSeen, {
      isPlaying: player.playing,
      isReady: player.status === "readyToPlay",
      play: () => player.play(),
      pause: () => player.pause(),
    });
  }, [follow, isSeen, player]);

  function measure(track: VideoTrack | null) {
    const { width = 0, height = 0 } = track?.size ?? {};
    if (width && height) onAspect(width / height);
  }
  useEventListener(player, "statusChange", ({ status }) => status === "readyToPlay" && measure(player.videoTrack));
  useEventListener(player, "videoTrackChange", ({ videoTrack }) => measure(videoTrack));

  return (
    <VideoView
      player={player}
      style={{ width: "100%", height: "100%" }}
      // A native view knows no aria-label.
      {...{ accessibilityLabel: label }}
      contentFit="contain"
      // The other kind isn't clipped to round corners and lags behind a scrolled list.
      surfaceType="textureView"
      fullscreenOptions={{ enable: true }}
      onFirstFrameRender={() => {
        // The player may have been ready before anybody listened.
        measure(player.videoTrack);
        onFirstFrame();
      }}
      onFullscreenEnter={() => setFullscreen(true)}
      onFullscreenExit={() => setFullscreen(false)}
    />
  );
}
