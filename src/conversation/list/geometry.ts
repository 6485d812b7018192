/** Between the header and the first row. */
export const TOP_GAP = 24;
export const SIDE_PADDING = 16;
/** Between the last row and the composer. */
export const BOTTOM_GAP = 16;
/** Rows are drawn up to this far beyond the screen. */
export const DRAW_DISTANCE = 800;
/** How far above the middle the greeting of an empty chat sits. */
export const EMPTY_STATE_LIFT = 40;
export const SCROLL_BUTTON_GAP = 18;
/** The composer's height with one line of text, until it is measured. */
export const FIRST_COMPOSER_HEIGHT = 68;
/** The list counts as scrolled to its end if it is this close. */
export const END_TOLERANCE = 50;
/** While an answer grows below its held prompt, the user can scroll this far beyond its end. */
export const TURN_SLACK = 320;
/** A prompt takes at most this share of the screen while its answer grows below it. */
export const TURN_SHARE = 0.5;
/** At least this much of a prompt stays in sight, also on a turned phone with its keyboard open: one line. */
export const LEAST_PROMPT_HEIGHT = 36;
/** The height of an answer before anything of it has arrived. */
export const LOADING_ANSWER_HEIGHT = 72;
