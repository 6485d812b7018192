export type ComposerField = {
  focus: () => void;
  isFocused: () => boolean;
};

/** Of all open chats; the last lies on top. */
let fields: readonly ComposerField[] = [];

/** Makes a field the one that others focus, until the returned function runs. */
export function registerComposerFocus(field: ComposerField): () => void {
  fields = [...fields, field];
  return () => {
    fields = fields.filter((other) => other !== field);
  };
}

export const focusComposer = () => fields.at(-1)?.focus();

export const isComposerFocused = () => fields.at(-1)?.isFocused() ?? false;
