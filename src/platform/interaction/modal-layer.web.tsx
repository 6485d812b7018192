import { useEffectEvent, useLayoutEffect, useRef, type CSSProperties } from "react";
import { createPortal } from "react-dom";

import { useIgnoreEarlyTaps } from "./accidental-taps";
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

/** In a browser a link loads another page, which closes all layers. */
export const closeLayers: typeof device.closeLayers = () => {};

const isTextField = (element: Element | null) =>
  element instanceof HTMLTextAreaElement || element instanceof HTMLInputElement;

/** Closing gives the focus back to `opener`. In a text field the browser would put the cursor at the start. */
function closeDialog(dialog: HTMLDialogElement | null, opener: Element | null) {
  const field = isTextField(opener) ? opener : undefined;
  const { selectionStart = null, selectionEnd = null } = field ?? {};
  dialog?.close();
  if (selectionStart !== null) field?.setSelectionRange(selectionStart, selectionEnd);
}

/** A `<dialog>`, which keeps the focus inside, gives it back when it closes, and makes the rest of the page inert. */
export function ModalLayer({
  label,
  role = "dialog",
  isLeaving = false,
  onClose,
  onShow,
  children,
}: device.ModalLayerProps) {
  useIgnoreEarlyTaps();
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
        // Releasing the long press that opened the layer would click it.
        const isLongPress = event.detail > 0 && !wasPressed.current;
        if (isLongPress || isLeaving) event.stopPropagation();
      }}
      onCancel={(event) => {
        event.preventDefault();
        onClose();
      }}
      onClose={() => {
        // Browsers close a dialog at the second Escape in any case. Whether it closes is up to the caller.
        dialog.current?.showModal();
        onClose();
      }}
    >
      {children}
    </dialog>,
    document.body,
  );
}
