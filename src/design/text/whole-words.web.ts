import type * as phone from "./whole-words";

export const joinWords: typeof phone.joinWords = (text) => text;

/** In browsers `word-break` in global.css does this. */
export const keepWordsWhole: typeof phone.keepWordsWhole = (props) => props;
