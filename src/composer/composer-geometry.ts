/** Every composer button and the room that the field leaves for it. */
export const BUTTON = 42;
export const BUTTON_GAP = 6;
export const CARD_RADIUS = 30;
/** Between the card's edge and its row. */
export const CARD_PADDING = { x: 9, y: 10 };
/** Beside the text, where no button stands. */
export const FIELD_PADDING = 8;

/** The room that a number of buttons takes beside the field. */
export const widthOfButtons = (count: number): number => (count === 0 ? 0 : count * BUTTON + (count - 1) * BUTTON_GAP);
