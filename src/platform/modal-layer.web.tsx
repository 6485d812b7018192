import { useEffectEvent, useLayoutEffect, useRef, type CSSProperties } from "react";
import { createPortal } from "react-dom";

import type { ModalLayerProps } from "./modal-layer";

const WINDOW: CSSProperties = {
  position: "fixed",
  inset: 0,
  display: "flex",
  flexDirection: "column",
  width: "100%",
  height: "100%",
  maxWidth: "none",
  maxHeight: "none",
  margin: 0,
  padding: 0,
  border: 0,
  outline: "none",
  overflow: "hidden",
  background: "none",
  pointerEvents: "auto",
};

/** The browser's own modal dialog: it holds the focus, gives it back, and makes all else inert. */
export function ModalLayer({ label, role = "dialog", onClose, onShow, children }: ModalLayerProps) {
  const dialog = useRef<HTMLDialogElement>(null);
  const wasPressed = useRef(false);
  const show = useEffectEvent(() => {
    dialog.current?.showModal();
    dialog.current?.focus();
    onShow?.();
  });

  useLayoutEffect(() => {
    const shown = dialog.current;
    show();
    return () => shown?.close();
  }, []);

  return createPortal(
    <dialog
      ref={dialog}
      role={role}
      aria-label={label}
      tabIndex={-1}
      className="backdrop:bg-transparent"
      style={WINDOW}
      onPointerDownCapture={() => {
        wasPressed.current = true;
      }}
      onClickCapture={(event) => {
        // The end of the long press that opened the layer is no click on it.
        if (event.detail > 0 && !wasPressed.current) event.stopPropagation();
      }}
      onCancel={(event) => {
        event.preventDefault();
        onClose();
      }}
      onClose={() => {
        // A second Escape closes it whatever the page says; whether it goes is for the caller to decide.
        dialog.current?.showModal();
        onClose();
      }}
    >
      {children}
    </dialog>,
    document.body,
  );
}
