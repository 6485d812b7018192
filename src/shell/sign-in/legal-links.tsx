/*
 * Shows one translated legal text in which the links to the terms and the privacy policy are
 * embedded as tags.
 */
import { Text } from "@/design/text/text";
import { RichText } from "@/i18n";
import { openLink } from "@/platform/open-link";
import { PRIVACY_POLICY_URL, TERMS_URL } from "@/platform/settings";

export function LegalLinks() {
  return (
    <Text variant="footnote" tone="muted" className="text-center">
      <RichText
        text="auth.legal"
        tags={{ terms: <PageLink url={TERMS_URL} />, privacy: <PageLink url={PRIVACY_POLICY_URL} /> }}
      />
    </Text>
  );
}

/**
 * Has no words of its own: what it shows must arrive in `props`.
 */
function PageLink({ url, ...props }: { url: string }) {
  return <Text role="link" tone="default" className="underline" onPress={() => void openLink(url)} {...props} />;
}
