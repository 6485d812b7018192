/*
 * Shows one attachment in the way its kind asks for: as an image, in a web view, or as text that
 * is fetched and drawn by a text view. `AttachmentPreview` picks the page from `PAGES` and holds
 * back the loading until the file has come into view. The pages report failures themselves and
 * call `onRetry`, which makes the preview mount a fresh page.
 */
import { Image } from "expo-image";
import { useState, type ComponentType } from "react";

import {
  attachmentKind,
  attachmentLabel,
  attachmentViewerUrl,
  type Attachment,
  type AttachmentKind,
} from "@/api/attachments";
import { ListEmpty, ListError, ListLoading } from "@/design/lists/list-states";
import { useText } from "@/i18n";
import { lazyView } from "@/utils/lazy-view";

import { CoveredPage } from "../covered-page";
import { useFileText, type ShownText } from "./file-text";
import { MarkdownText, PlainText, TextTable } from "./text-views";

/** Loaded with the first page that is shown. */
const WebPage = lazyView(async () => (await import("@/platform/pages/web-page")).WebPage);

type PageProps = {
  attachment: Attachment;
  /** Loads the file again. */
  onRetry: () => void;
};

const CENTRED = "flex-1 justify-center pt-0";

const Loading = () => <ListLoading className={CENTRED} />;
const Failure = ({ message, onRetry }: { message: string; onRetry: () => void }) => (
  <ListError className={CENTRED} message={message} onRetry={onRetry} />
);

function ImagePage({ attachment, onRetry }: PageProps) {
  const t = useText();
  // Without an address there is nothing to load, so the failure shows from the first render.
  const [hasFailed, setFailed] = useState(!attachment.url);
  if (hasFailed) return <Failure message={t("attachments.preview.imageLoadFailed")} onRetry={onRetry} />;
  return (
    <Image
      source={attachment.url}
      accessibilityLabel={attachmentLabel(attachment)}
      contentFit="contain"
      transition={150}
      style={{ flex: 1 }}
      onError={() => setFailed(true)}
    />
  );
}

function WebContentPage({ attachment, onRetry }: PageProps) {
  const t = useText();
  const url = attachmentViewerUrl(attachment);
  const isLink = attachmentKind(attachment) === "link";
  const failure = t(isLink ? "attachments.preview.pageCantBeShown" : "attachments.preview.fileCantBeShown");
  // No retry is offered here, since the same attachment would give no address again.
  if (url === "") return <ListEmpty className={CENTRED} description={failure} />;
  return <CoveredPage renderPage={(events) => <WebPage url={url} {...events} />} failure={failure} onRetry={onRetry} />;
}

/**
 * Makes a page out of a text view. Call it outside of rendering, as `PAGES` does: a new component
 * type on each render would lose the loaded text.
 */
const textPage = (TextView: ComponentType<ShownText>) =>
  function TextPage({ attachment, onRetry }: PageProps) {
    const file = useFileText(attachment.url);
    switch (file.kind) {
      case "loading":
        return <Loading />;
      case "failed":
        return <Failure message={file.message} onRetry={onRetry} />;
      case "shown":
        return <TextView {...file} />;
    }
  };

const PAGES: Record<AttachmentKind, ComponentType<PageProps>> = {
  image: ImagePage,
  pdf: WebContentPage,
  document: WebContentPage,
  link: WebContentPage,
  markdown: textPage(MarkdownText),
  text: textPage(PlainText),
  csv: textPage(TextTable),
};

type AttachmentPreviewProps = {
  attachment: Attachment;
  /** Files beside the one in view load nothing yet. Photos do: their tiles have already loaded them. */
  isInView: boolean;
};

/** One stored file, filling its page. */
export function AttachmentPreview({ attachment, isInView }: AttachmentPreviewProps) {
  const [attempt, setAttempt] = useState(0);
  const kind = attachmentKind(attachment);
  // Stays true once set, so a file that is swiped away keeps its page.
  const [isSeen, setSeen] = useState(isInView);
  // Setting state while rendering makes React render again at once; the check for `isSeen`
  // prevents a loop.
  if (isInView && !isSeen) setSeen(true);
  if (!isSeen && kind !== "image") return <Loading />;
  const Page = PAGES[kind];
  // A new key discards the old page with its failed state, so loading starts over.
  return <Page key={attempt} attachment={attachment} onRetry={() => setAttempt(attempt + 1)} />;
}
