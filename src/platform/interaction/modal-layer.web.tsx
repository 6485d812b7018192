import { useEffectEvent, useLayoutEffect, useRef, type CSSProperties } from "react";
import { createPortal } from "react-dom";

import { useSettling } from "./hurried-taps";
import type * as device from "./modal-layer";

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

export const isLayerOpen: typeof device.isLayerOpen = () => document.querySelector("dialog[open]") !== null;

/** Whoever follows a link in a browser leaves the page, with all that lies over it. */
export const closeLayers: typeof device.closeLayers = () => {};

const isTextField = (element: Element | null) =>
  element instanceof HTMLTextAreaElement || element instanceof HTMLInputElement;

/** Gives the focus back to what had it. A browser alone would put a text field's caret at the start. */
function closeDialog(dialog: HTMLDialogElement | null, opener: Element | null) {
  const field = isTextField(opener) ? opener : undefined;
  const { selectionStart = null, selectionEnd = null } = field ?? {};
  dialog?.close();
  if (selectionStart !== null) field?.setSelectionRange(selectionStart, selectionEnd);
}

/** The browser's own modal dialog: it holds the focus, gives it back, and makes all else inert. */
export function ModalLayer({
  label,
  role = "dialog",
  isLeaving = false,
  onClose,
  onShow,
  children,
}: device.ModalLayerProps) {
  useSettling();
  const dialog = useRef<HTMLDialogElement>(null);
  const wasPressed = useRef(false);
  const show = useEffectEvent(() => {
    dialog.current?.showModal();
    dialog.current?.focus();
    onShow?.();
  });

  useLayoutEffect(() => {
    const shown = dialog.current;
    const opener = document.activeElement;
    show();
    return () => closeDialog(shown, opener);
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
        const isLongPress = event.detail > 0 && !wasPressed.current;
        if (isLongPress || isLeaving) event.stopPropagation();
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
