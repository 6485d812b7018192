/** The greatest width of a conversation, its composer and its notices. */
export const COLUMN_WIDTH = 768;
