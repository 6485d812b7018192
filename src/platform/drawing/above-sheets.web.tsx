import { createPortal } from "react-dom";

import type * as device from "./above-sheets";

/** In a browser the router puts its sheets after the app's own view, at the end of the page. */
export const AboveSheets: typeof device.AboveSheets = ({ children }) => createPortal(children, document.body);
