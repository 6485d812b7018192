export const HEADER_HEIGHT = 56;

/** The greatest width of a conversation, its composer and its notices. */
export const COLUMN_WIDTH = 768;

/** The sizes in the composer, also for the views that line up with it or move into it. */
export const COMPOSER = {
  /** Between the card and the edge of the screen. */
  marginX: 16,
  marginBottom: 12,
  radius: 30,
  /** Between the card's edge and the buttons. */
  paddingX: 9,
  paddingY: 10,
  button: 42,
  buttonGap: 6,
  /** Beside the text, on a side without a button. */
  fieldPadding: 8,
  plusSize: 24,
  /** How far the plus glyph moves aside while the attachment panel opens. */
  plusSlide: 16,
  stripPadding: 8,
  stripGap: 7,
  thumbSize: 76,
  thumbRadius: 22,
  thumbGap: 7,
} as const;

/** The strip of staged photos, along the top of the card. */
export const COMPOSER_STRIP_HEIGHT = COMPOSER.stripPadding + COMPOSER.thumbSize + COMPOSER.stripGap;

/** The card with one line of text and nothing staged. */
export const COMPOSER_ROW_HEIGHT = COMPOSER.button + 2 * COMPOSER.paddingY;

/** The width that a number of buttons takes beside the field. */
export const widthOfButtons = (count: number): number =>
  count === 0 ? 0 : count * COMPOSER.button + (count - 1) * COMPOSER.buttonGap;
