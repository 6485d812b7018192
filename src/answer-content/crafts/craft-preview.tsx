import { useState } from "react";

import type { Craft } from "@/chat/parts/message-part";
import { useAppColorScheme } from "@/design/theme/appearance";
import { useText } from "@/i18n";
import { CRAFT_WEBSITE_URL } from "@/platform/settings";
import { lazyView } from "@/utils/lazy-view";

import { CoveredPage } from "../covered-page";

/** Loaded with the first craft that is shown. */
const CraftFrame = lazyView(async () => (await import("@/platform/pages/craft-frame")).CraftFrame);

/** The running craft, in a frame of the website for crafts. */
export function CraftPreview({ craft }: { craft: Craft }) {
  const t = useText();
  const resolvedTheme = useAppColorScheme();
  const [attempt, setAttempt] = useState(0);
  const { content, identifier, title, type } = craft;
  const sent = { craft: { content, identifier, status: "success", title, type }, renderMermaid: true, resolvedTheme };
  return (
    <CoveredPage
      key={attempt}
      renderPage={
        // Without a website of its own the craft would run on the app's, and could read what the app stores.
        CRAFT_WEBSITE_URL === ""
          ? undefined
          : (events) => <CraftFrame site={CRAFT_WEBSITE_URL} craft={sent} title={title} {...events} />
      }
      failure={t("chat.craft.previewFailed")}
      onRetry={() => setAttempt(attempt + 1)}
    />
  );
}
