/** The faces are part of the installed app: there is nothing to load. */
export const useFontsReady = (): boolean => true;
