import { Row } from "@/design/lists/row";
import { Section } from "@/design/lists/section";
import { useText } from "@/i18n";

export function ChatSection() {
  const t = useText();
  return (
    <Section title={t("settings.chat")}>
      <Row label={t("settings.sharedChats")} href="/(settings)/shared-chats" />
      <Row label={t("settings.sharedCrafts")} href="/(settings)/shared-crafts" />
    </Section>
  );
}
