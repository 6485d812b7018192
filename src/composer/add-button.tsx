import { useComposerSheet } from "@/attachments/composer-sheet";
import { useComposerColors } from "@/design/theme/composer-colors";
import { useText } from "@/i18n";

import { ComposerAddGlyph } from "./add-glyph";
import { ComposerButton } from "./composer-button";

/** Opens the sheet with what can be added to the prompt. */
export function ComposerAddButton() {
  const t = useText();
  const { iconContent, iconStroke } = useComposerColors();
  const { plus, onPlusPress, sheet } = useComposerSheet();
  const { restCount, plusOut } = sheet.panel;
  return (
    <ComposerButton ref={plus} label={t("composer.addToChat")} onPress={onPlusPress}>
      <ComposerAddGlyph key={restCount} color={iconContent} strokeWidth={iconStroke} slide={plusOut} />
    </ComposerButton>
  );
}
