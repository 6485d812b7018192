import type { ReactNode } from "react";

/** Needed in browsers only. On Android a selection holds no views. */
export const CopiedText = (_props: { children: string }): ReactNode => null;
