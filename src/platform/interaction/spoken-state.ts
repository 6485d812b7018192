// What a screen reader needs to hear, where phones and browsers know different words for it.
import type { ViewProps } from "react-native";

/** A picture that can be pressed. */
export const IMAGE_BUTTON: ViewProps = { accessibilityRole: "imagebutton" };

/** A sign without words that something is under way. */
export const BUSY_SIGN: ViewProps = { accessible: true, role: "progressbar" };

/** Of several buttons, the one that holds now. */
export const currentState = (isCurrent: boolean): object => ({ accessibilityState: { selected: isCurrent } });

/** Makes the mistake that a text below a field tells a part of the field. */
export const fieldError = (error: string | undefined, _textId: string): object => ({ accessibilityHint: error });

/** The roles of a table's parts. On phones, which know none of them, each cell says its column. */
export const TABLE_ROLES: Record<"table" | "row" | "columnheader" | "cell", ViewProps> = {
  table: {},
  row: {},
  columnheader: {},
  cell: {},
};

/** Names the sheet that this view of a route stands in. A phone speaks the sheet's content. */
export const nameSheet: (view: object | null, name: string) => void = () => {};
