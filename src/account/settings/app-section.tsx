import { AppearanceRow } from "@/design/dialogs/appearance-row";
import { Row } from "@/design/lists/row";
import { Section } from "@/design/lists/section";
import { SwitchRow } from "@/design/lists/switch-row";
import { useAppearance } from "@/design/theme/appearance";
import { useText } from "@/i18n";
import { useChatPreferences } from "@/utils/chat-preferences";
import { hapticTap } from "@/utils/haptics";

export function AppSection() {
  const t = useText();
  const { appearance, setAppearance } = useAppearance();
  const preferences = useChatPreferences();

  function switchHaptics(isOn: boolean) {
    preferences.setHaptics(isOn);
    if (isOn) hapticTap();
  }

  return (
    <Section title={t("settings.app")}>
      <Row label={t("settings.languagePreferences")} href="/(settings)/language-preferences" />
      <AppearanceRow value={appearance} onChange={setAppearance} />
      <SwitchRow
        label={t("settings.autoScroll")}
        description={t("settings.autoScrollDescription")}
        value={preferences.autoScroll}
        onValueChange={preferences.setAutoScroll}
      />
      <SwitchRow
        label={t("settings.scrollOnSend")}
        description={t("settings.scrollOnSendDescription")}
        value={preferences.scrollOnSend}
        onValueChange={preferences.setScrollOnSend}
      />
      <SwitchRow
        label={t("settings.haptics")}
        description={t("settings.hapticsDescription")}
        value={preferences.haptics}
        onValueChange={switchHaptics}
      />
    </Section>
  );
}
