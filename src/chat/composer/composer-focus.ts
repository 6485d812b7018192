export type ComposerField = {
  focus: () => void;
  isFocused: () => boolean;
};

/** The composer fields of all open chats. The last one belongs to the screen on top. */
let fields: readonly ComposerField[] = [];

/** Makes `focusComposer` focus this field, until the returned function is called. */
export function registerComposerFocus(field: ComposerField): () => void {
  fields = [...fields, field];
  return () => {
    fields = fields.filter((other) => other !== field);
  };
}

export const focusComposer = () => fields.at(-1)?.focus();

export const isComposerFocused = () => fields.at(-1)?.isFocused() ?? false;
