import type * as phone from "./whole-words";

export const joinWords: typeof phone.joinWords = (text) => text;

/** The style sheet does it here. */
export const keepWordsWhole: typeof phone.keepWordsWhole = (props) => props;
