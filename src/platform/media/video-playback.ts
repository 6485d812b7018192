export type Player = { isPlaying: boolean; isReady: boolean; play: () => void; pause: () => void };

/** Plays a video for as long as it is told that somebody can see it. One that the user paused stays paused. */
export function createPlayback(): (isSeen: boolean, player: Player) => void {
  let wasSeen = false;
  let goesOn = true;
  return (isSeen, { isPlaying, isReady, play, pause }) => {
    if (isSeen && goesOn) play();
    if (!isSeen && wasSeen) {
      goesOn = isPlaying || !isReady;
      pause();
    }
    wasSeen = isSeen;
  };
}
