import type { ReactNode } from "react";

/** Draws its children above the routes that open as sheets. On a phone these are part of the screen beneath. */
export const AboveSheets = ({ children }: { children: ReactNode }): ReactNode => children;
