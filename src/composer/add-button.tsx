import { useComposerSheet } from "@/attachments/composer-sheet";
import { useText } from "@/i18n";

import { ComposerAddGlyph } from "./add-glyph";
import { ComposerButton } from "./composer-button";

/** Opens the sheet with what can be added to the prompt. */
export function ComposerAddButton() {
  const t = useText();
  const { plus, onPlusPress, sheet } = useComposerSheet();
  const { restCount, plusOut } = sheet.panel;
  return (
    <ComposerButton ref={plus} label={t("composer.addToChat")} onPress={onPlusPress}>
      <ComposerAddGlyph key={restCount} slide={plusOut} />
    </ComposerButton>
  );
}
