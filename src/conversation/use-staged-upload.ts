import { useEffect, useRef } from "react";

import type { UploadState } from "@/chat/staged/staged-items";
import { useStagedItems } from "@/chat/store/chat-provider";
import { useText } from "@/i18n";
import { announce } from "@/platform/interaction/announce";

/**
 * The upload of a staged item. Undefined once the item was sent or removed. Screen readers hear of its failure, which
 * others see.
 */
export function useStagedUpload(id: string, fileName: string): UploadState | undefined {
  const t = useText();
  const upload = useStagedItems(({ uploads }) => uploads[id]);
  const status = upload?.status;
  const before = useRef(status);
  useEffect(() => {
    if (before.current === "uploading" && status === "failed") announce(`${t("chat.files.uploadFailed")}: ${fileName}`);
    before.current = status;
  }, [status, fileName, t]);
  return upload;
}
