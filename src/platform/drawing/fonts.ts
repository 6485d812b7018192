/** The fonts are part of the installed app, so there is nothing to load. */
export const useFontsReady = (): boolean => true;
