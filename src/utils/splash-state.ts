import { deviceStore } from "./stores";

type SplashState = {
  /** Turns true once in a run and stays so. */
  isDone: boolean;
  /** Where the middle of the login screen's lockup lies, in points from the window's top. */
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
