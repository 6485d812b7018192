import type { ComponentProps } from "react";

type FrameProps = ComponentProps<"iframe"> & { onLoad: () => void; onError: () => void };

/**
 * A page in a browser, on the white that pages count on; fills its parent. Of one that did not come a browser says,
 * too, that it has loaded.
 */
export const Frame = ({ style, onLoad, onError, ...props }: FrameProps) => (
  <iframe
    style={{ flex: 1, width: "100%", border: 0, backgroundColor: "white", ...style }}
    onLoad={() => (navigator.onLine ? onLoad() : onError())}
    {...props}
  />
);
