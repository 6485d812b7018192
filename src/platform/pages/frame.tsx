import type { ComponentProps } from "react";

type FrameProps = ComponentProps<"iframe"> & { onLoad: () => void; onError: () => void };

/**
 * An iframe as large as its parent, white because many pages set no background. Browsers also call `onLoad` for a page
 * that failed to load, so being offline counts as an error.
 */
export const Frame = ({ style, onLoad, onError, ...props }: FrameProps) => (
  <iframe
    style={{ flex: 1, width: "100%", border: 0, backgroundColor: "white", ...style }}
    onLoad={() => (navigator.onLine ? onLoad() : onError())}
    {...props}
  />
);
