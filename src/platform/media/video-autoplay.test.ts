/*
 * Feeds a sequence of visibilities to one autoplay function and compares the recorded calls. The
 * player's state stays fixed during a case, since `play` and `pause` only record, so `video` is
 * what the function finds at the moment when the video goes out of view.
 */
import { createAutoplay, type Player } from "./video-autoplay";

const PLAYING = { isPlaying: true, isReady: true };
const PAUSED = { isPlaying: false, isReady: true };
const LOADING = { isPlaying: false, isReady: false };

test.each([
  { name: "starts when it becomes visible", seen: [false, true], video: PAUSED, done: ["play"] },
  {
    name: "continues when it is visible again",
    seen: [true, false, true],
    video: PLAYING,
    done: ["play", "pause", "play"],
  },
  { name: "that the user has paused stays paused", seen: [true, false, true], video: PAUSED, done: ["play", "pause"] },
  { name: "that was still loading plays", seen: [true, false, true], video: LOADING, done: ["play", "pause", "play"] },
])("a video $name", ({ seen, video, done }) => {
  const calls: string[] = [];
  const player: Player = { ...video, play: () => calls.push("play"), pause: () => calls.push("pause") };
  const follow = createAutoplay();
  for (const isSeen of seen) follow(isSeen, player);
  expect(calls).toEqual(done);
});
