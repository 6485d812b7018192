import { deviceStore } from "./stores";

type SplashState = {
  /** The splash has played. It plays once each time the app starts. */
  isDone: boolean;
  /** The middle of the login screen's logo, where the splash moves its own to, in points from the window's top. */
  landing: number | undefined;
};

const useSplash = deviceStore<SplashState>()(() => ({ isDone: false, landing: undefined }));

export const markSplashDone = (): void => {
  if (!useSplash.getState().isDone) useSplash.setState({ isDone: true });
};

export const setSplashLanding = (landing: number): void => {
  if (useSplash.getState().landing !== landing) useSplash.setState({ landing });
};

export const useIsSplashDone = (): boolean => useSplash(({ isDone }) => isDone);
export const useSplashLanding = (): number | undefined => useSplash(({ landing }) => landing);
