import { createAutoplay, type Player } from "./video-autoplay";

const PLAYING = { isPlaying: true, isReady: true };
const PAUSED = { isPlaying: false, isReady: true };
const LOADING = { isPlaying: false, isReady: false };

test.each([
  { name: "waits until it is seen", seen: [false, true], video: PAUSED, done: ["play"] },
  { name: "goes on when it comes back", seen: [true, false, true], video: PLAYING, done: ["play", "pause", "play"] },
  { name: "that the user paused stays so", seen: [true, false, true], video: PAUSED, done: ["play", "pause"] },
  { name: "that still loaded plays", seen: [true, false, true], video: LOADING, done: ["play", "pause", "play"] },
])("a video $name", ({ seen, video, done }) => {
  const calls: string[] = [];
  const player: Player = { ...video, play: () => calls.push("play"), pause: () => calls.push("pause") };
  const follow = createAutoplay();
  for (const isSeen of seen) follow(isSeen, player);
  expect(calls).toEqual(done);
});
