/** The widest that a conversation gets, with all that stands in its column. */
export const COLUMN_WIDTH = 768;
