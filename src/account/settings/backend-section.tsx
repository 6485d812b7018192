import { useBackend } from "@/api/addresses";
import { Row } from "@/design/lists/row";
import { Section } from "@/design/lists/section";
import { useText } from "@/i18n";

export function BackendSection() {
  const t = useText();
  const url = useBackend((backend) => backend.url);
  return (
    <Section title={t("settings.backend")}>
      <Row label={t("settings.backend")} value={url ?? t("settings.backendProduction")} href="/(settings)/backend" />
    </Section>
  );
}
