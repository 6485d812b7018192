// Accessibility props that differ between phones and browsers.
import type { ViewProps } from "react-native";

/** An image that can be pressed. */
export const IMAGE_BUTTON: ViewProps = { accessibilityRole: "imagebutton" };

/** A loading indicator without text. */
export const BUSY_INDICATOR: ViewProps = { accessible: true, role: "progressbar" };

/** For several buttons of which one is the current choice. */
export const selectedState = (isCurrent: boolean): object => ({ accessibilityState: { selected: isCurrent } });

/** Has screen readers read a field's error message, shown in the text with this id, together with the field. */
export const fieldError = (error: string | undefined, _textId: string): object => ({ accessibilityHint: error });

/** The roles of a table's parts. Phones have none, so there each cell's label names its column. */
export const TABLE_ROLES: Record<"table" | "row" | "columnheader" | "cell", ViewProps> = {
  table: {},
  row: {},
  columnheader: {},
  cell: {},
};

/** Labels the sheet around a view. A phone needs no label: it reads the sheet's content. */
export const labelSheet: (view: object | null, name: string) => void = () => {};
