/**
 * The device's log as it was when the program loaded. Later the developer tools put themselves in front of the
 * console and lay every error over the screen, also those that the app has answered itself.
 */
export const deviceLog = { error: console.error };
