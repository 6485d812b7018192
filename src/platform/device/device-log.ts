/**
 * React Native's `console.error` calls the original, kept in this field, and logs again by itself: two lines for one.
 */
const { _errorOriginal: writeError = console.error } = console as { _errorOriginal?: typeof console.error };

/**
 * Writes errors to the device's log. The developer tools replace `console.error` after this file has loaded, and would
 * cover the screen with every logged error, also with those that the app has handled.
 */
export const deviceLog = { error: writeError };
