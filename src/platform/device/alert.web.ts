import type { Alert, AlertButton } from "./alert";
import { afterDoubleTap } from "../interaction/accidental-taps";

const STYLE = `
dialog.alert { margin: auto; width: min(320px, calc(100vw - 48px)); padding: 24px 24px 12px; border: 1px solid var(--app-border);
  border-radius: 24px; background: var(--app-card); color: var(--app-foreground); font: 16px/22px "GoogleSans-Regular", sans-serif; }
dialog.alert::backdrop { background: rgb(0 0 0 / 0.5); }
dialog.alert h2 { margin: 0 0 8px; font: 20px/26px "GoogleSans-SemiBold", sans-serif; }
dialog.alert p { margin: 0 0 8px; overflow-wrap: anywhere; color: var(--app-muted-foreground); white-space: pre-line; }
dialog.alert div { display: flex; flex-wrap: wrap; justify-content: flex-end; gap: 4px; margin: 8px -12px 0; }
dialog.alert button { border: 0; border-radius: 20px; padding: 10px 12px; background: none; color: inherit; cursor: pointer;
  font: 15px/20px "GoogleSans-SemiBold", sans-serif; }
dialog.alert button:active { background: var(--app-accent); }
dialog.alert button.destructive { color: var(--app-destructive); }
`;

function element<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, text?: string): HTMLElementTagNameMap[Tag] {
  const made = document.createElement(tag);
  if (text !== undefined) made.textContent = text;
  return made;
}

export function openAlert({ title, message, buttons }: Alert): void {
  const dialog = element("dialog");
  dialog.className = "alert";
  dialog.role = "alertdialog";
  dialog.ariaLabel = title;

  const row = element("div");
  row.append(
    ...buttons.map((button: AlertButton) => {
      const made = element("button", button.label);
      made.className = button.style ?? "default";
      made.onclick = () => {
        dialog.close();
        button.onPress?.();
      };
      return made;
    }),
  );
  dialog.append(element("style", STYLE), element("h2", title), ...(message ? [element("p", message)] : []), row);
  dialog.onclose = () => dialog.remove();
  afterDoubleTap(() => {
    document.body.append(dialog);
    dialog.showModal();
  });
}
