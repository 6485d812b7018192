/** All in milliseconds. */
export type SplashMotion = {
  /** Between the first layout and the first movement. */
  hold: number;
  /** How long the logo moves aside and shrinks. */
  travel: number;
  /** How long one letter rises. */
  letter: number;
  /** Between one letter's start and the next. */
  stagger: number;
  /** How long the finished lockup stands still before it may leave. */
  settle: number;
  /** How long the lockup glides to its place on the login screen. */
  glide: number;
};

export const SPLASH_MOTION: SplashMotion = {
  hold: 90,
  travel: 500,
  letter: 500,
  stagger: 40,
  settle: 420,
  glide: 520,
};

export const SPLASH_MOTION_REDUCED: SplashMotion = {
  hold: 90,
  travel: 250,
  letter: 250,
  stagger: 0,
  settle: 360,
  glide: 200,
};

export const FADE_MS = 250;

/** From the first movement until logo and letters are all in place. */
export const introLength = ({ travel, letter, stagger }: SplashMotion, letters: number): number =>
  Math.max(travel, stagger * (letters - 1) + letter);
