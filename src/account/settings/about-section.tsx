import { shareLink } from "@/design/dialogs/share-link";
import { Row } from "@/design/lists/row";
import { Section } from "@/design/lists/section";
import { useText } from "@/i18n";
import { openLink } from "@/platform/links/open-link";
import { openOutside } from "@/platform/links/open-outside";
import {
  APP_SHARE_URL,
  APP_VERSION_WITH_BUILD,
  FEEDBACK_URL,
  PRIVACY_POLICY_URL,
  STORE_URL,
  TERMS_URL,
} from "@/platform/settings";
import { analytics } from "@/utils/analytics";

import { getSupportUrl } from "../support";

const LINKS = [
  { label: "settings.getHelp", event: "talk_to_support", open: () => void openLink(getSupportUrl()) },
  { label: "settings.shareFeedback", event: "share_feedback", open: () => openOutside(FEEDBACK_URL) },
  { label: "settings.rateZephal", event: "rate_app", open: () => openOutside(STORE_URL) },
  { label: "settings.shareZephal", event: "share_app", open: () => shareLink(APP_SHARE_URL) },
  { label: "settings.privacyPolicy", event: "privacy_policy_link", open: () => void openLink(PRIVACY_POLICY_URL) },
  { label: "settings.termsOfService", event: "terms_link", open: () => void openLink(TERMS_URL) },
] as const;

export function AboutSection() {
  const t = useText();
  return (
    <Section title={t("settings.about")}>
      {LINKS.map(({ label, event, open }) => (
        <Row
          key={label}
          label={t(label)}
          onPress={() => {
            analytics.track({ name: event });
            open();
          }}
        />
      ))}
      <Row label={t("settings.version")} value={APP_VERSION_WITH_BUILD} />
    </Section>
  );
}
