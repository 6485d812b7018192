import Check from "lucide-react-native/icons/check";
import Copy from "lucide-react-native/icons/copy";
import { useEffect, useRef, useState } from "react";

import type { MessagePart } from "@/chat/parts/message-part";
import { useText } from "@/i18n";
import { copyText } from "@/platform/clipboard";
import { analytics } from "@/utils/analytics";
import { hapticSelect } from "@/utils/haptics";

import { copyTextOf } from "../answer-parts";
import { ActionButton } from "./action-button";

const CONFIRMED_MS = 1600;

/** Copies an answer, and shows for a moment that it did. */
export function MessageActions({ parts }: { parts: readonly MessagePart[] }) {
  const t = useText();
  const [isCopied, setCopied] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  function copy() {
    analytics.track({ name: "copy_assistant_message" });
    copyText(copyTextOf(parts));
    hapticSelect();
    setCopied(true);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setCopied(false), CONFIRMED_MS);
  }

  return (
    <ActionButton
      icon={isCopied ? Check : Copy}
      label={isCopied ? t("common.copied") : t("composer.message.copyMessage")}
      active={isCopied}
      onPress={copy}
    />
  );
}
