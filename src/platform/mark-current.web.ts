/** In browsers a button can't be selected, but current. */
export const markCurrent = { "aria-current": true };
