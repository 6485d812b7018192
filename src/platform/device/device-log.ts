/** What React Native's console kept of the engine's own. Through its `error` every line would be written twice. */
const { _errorOriginal: writeError = console.error } = console as { _errorOriginal?: typeof console.error };

/**
 * The device's log as it was when the program loaded. Later the developer tools put themselves in front of the
 * console and lay every error over the screen, also those that the app has answered itself.
 */
export const deviceLog = { error: writeError };
