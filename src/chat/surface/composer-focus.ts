export interface ComposerField {
  focus: () => void;
  isFocused: () => boolean;
}

let registered: ComposerField | null = null;

/** Makes a field the one that others focus, until the returned function runs or another field registers. */
export function registerComposerFocus(field: ComposerField): () => void {
  registered = field;
  return () => {
    if (registered === field) registered = null;
  };
}

export const focusComposer = () => registered?.focus();

export const isComposerFocused = () => registered?.isFocused() ?? false;
