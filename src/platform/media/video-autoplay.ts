export type Player = { isPlaying: boolean; isReady: boolean; play: () => void; pause: () => void };

/** Plays a video while it is visible. One that the user has paused stays paused when it becomes visible again. */
export function createAutoplay(): (isVisible: boolean, player: Player) => void {
  let wasVisible = false;
  let shouldResume = true;
  return (isVisible, { isPlaying, isReady, play, pause }) => {
    if (isVisible && shouldResume) play();
    if (!isVisible && wasVisible) {
      shouldResume = isPlaying || !isReady;
      pause();
    }
    wasVisible = isVisible;
  };
}
