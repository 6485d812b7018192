/*
 * Draws the tiles of a file grid, one sort for stored attachments and one for uploads that are
 * still pending. Both put a picture and a caption into the same card, and differ in what lies over
 * the picture and in when they can be pressed. The tiles keep no state of their own: selection,
 * deletion and upload progress come in as props, and presses go back through callbacks.
 */
import { Image } from "expo-image";
import Check from "lucide-react-native/icons/check";
import CircleAlert from "lucide-react-native/icons/circle-alert";
import FileSpreadsheet from "lucide-react-native/icons/file-spreadsheet";
import FileText from "lucide-react-native/icons/file-text";
import X from "lucide-react-native/icons/x";
import type { ReactNode } from "react";
import { Pressable, StyleSheet, View, type PressableProps } from "react-native";

import { Favicon } from "@/answer-content/sources/favicon";
import {
  attachmentFavicon,
  attachmentHost,
  attachmentKind,
  attachmentLabel,
  attachmentSize,
  attachmentTag,
  formatStorage,
  uploadStatusLabel,
  type Attachment,
} from "@/api/attachments";
import { IconButton } from "@/design/controls/icon-button";
import { Spinner } from "@/design/controls/spinner";
import { cn } from "@/design/text/cn";
import { Icon } from "@/design/text/icon";
import { Text, type TextTone } from "@/design/text/text";
import { useLocalized, useText } from "@/i18n";
import { longPressable } from "@/platform/interaction/long-press";

import type { LibraryUpload } from "./uploads";

/**
 * Narrows `children` to plain nodes, because they are placed beneath the picture and the function
 * form that Pressable accepts would not work there.
 */
type CardProps = PressableProps & { width: number; className: string; picture: ReactNode; children: ReactNode };

/** A square picture above two lines of text. */
function Card({ width, className, picture, children, ...props }: CardProps) {
  // The remaining props are spread last, so a `style` among them would replace the width.
  return (
    <Pressable className={cn("overflow-hidden rounded-2xl border bg-card", className)} style={{ width }} {...props}>
      <View className="aspect-square items-center justify-center bg-muted">{picture}</View>
      {children}
    </Pressable>
  );
}

/**
 * Without `detailLines` the detail wraps over as many lines as it needs.
 */
type CaptionProps = { title: string; detail: string; detailLines?: number; tone?: TextTone };

function Caption({ title, detail, detailLines, tone = "muted" }: CaptionProps) {
  return (
    <View className="gap-0.5 px-3 py-2.5">
      <Text variant="subhead" weight="medium" tone="default" numberOfLines={1}>
        {title}
      </Text>
      <Text variant="caption" tone={tone} numberOfLines={detailLines}>
        {detail}
      </Text>
    </View>
  );
}

/**
 * Fills the square according to the attachment's kind: the picture itself, the icon of a linked
 * site, or a symbol for the other kinds.
 */
function Thumbnail({ attachment }: { attachment: Attachment }) {
  const kind = attachmentKind(attachment);
  if (kind === "image") {
    return (
      <Image
        // A tile that the list reuses must not show the previous file's picture.
        key={attachment.id}
        source={attachment.url}
        contentFit="cover"
        transition={180}
        style={StyleSheet.absoluteFill}
        accessible={false}
        aria-hidden
      />
    );
  }
  if (kind === "link") {
    // Three results are told apart. An icon is shown directly, undefined lets Favicon work from
    // the link's address, and another falsy result withholds that address. Testing only for falsy
    // would merge the last two.
    const own = attachmentFavicon(attachment);
    if (!own) return <Favicon url={own === undefined ? (attachment.url ?? "") : ""} size={30} />;
    return (
      <Image
        key={attachment.id}
        source={own}
        contentFit="contain"
        transition={180}
        style={{ width: 30, height: 30 }}
        accessible={false}
        aria-hidden
      />
    );
  }
  // Only "csv" has a symbol of its own; pdf, markdown, text and other documents share the second
  // one.
  return (
    <Icon
      icon={kind === "csv" ? FileSpreadsheet : FileText}
      className="size-7 text-muted-foreground"
      strokeWidth={1.5}
    />
  );
}

/**
 * An unselected tile keeps an empty, half-transparent circle, so the badge stays in place and only
 * its filling changes when the tile is toggled.
 */
function SelectionBadge({ isSelected }: { isSelected: boolean }) {
  return (
    <View
      className={cn(
        "absolute top-2 right-2 size-6 items-center justify-center rounded-full border",
        isSelected ? "border-foreground bg-foreground" : "border-white/70 bg-black/30",
      )}
    >
      {isSelected && <Icon icon={Check} className="size-4 text-background" strokeWidth={3} />}
    </View>
  );
}

/** "PDF · 1.5 MB", or the site of a link. */
function detailOf(attachment: Attachment): string {
  // A link returns early, so its tag and size are not used.
  if (attachmentKind(attachment) === "link") return attachmentHost(attachment);
  const size = attachmentSize(attachment);
  // A size of 0 yields false, which the filter drops together with an empty tag, so no separator
  // is left hanging: "PDF" with size 0 gives just "PDF". If both are absent the result is empty,
  // and the card shows a general word for a file instead.
  return [attachmentTag(attachment), size > 0 && formatStorage(size)].filter(Boolean).join(" · ");
}

type AttachmentCardProps = {
  attachment: Attachment;
  width: number;
  /**
   * Dims the tile, covers it with a spinner and blocks presses.
   */
  isDeleting: boolean;
  /** Undefined while the user isn't selecting files. */
  selected?: boolean;
  /**
   * The caller decides what a press means: the grid passes opening the file, or toggling it while
   * files are being selected.
   */
  onPress: () => void;
  /** Selects it. */
  onHold?: () => void;
};

/**
 * `selected` has three states. Undefined makes the card a button without a badge, while false and
 * true make it a checkbox with one, so the role and the badge test for undefined and not for
 * falsy. In the picture the order counts too: the deletion layer comes last and therefore lies
 * over the thumbnail and the badge.
 */
export function AttachmentCard({ attachment, width, isDeleting, selected, onPress, onHold }: AttachmentCardProps) {
  const t = useText();
  const detail = useLocalized(detailOf);
  return (
    <Card
      width={width}
      className={cn("active:opacity-70", selected ? "border-foreground" : "border-border", isDeleting && "opacity-40")}
      role={selected === undefined ? "button" : "checkbox"}
      aria-checked={selected}
      disabled={isDeleting}
      {...(onHold ? longPressable({ onPress, onHold }) : { onPress })}
      picture={
        <>
          <Thumbnail attachment={attachment} />
          {selected !== undefined && <SelectionBadge isSelected={selected} />}
          {isDeleting && (
            <View className="items-center justify-center bg-background/60" style={StyleSheet.absoluteFill}>
              <Spinner />
            </View>
          )}
        </>
      }
    >
      <Caption
        title={attachmentLabel(attachment)}
        detail={detail(attachment) || t("attachments.file")}
        detailLines={1}
      />
    </Card>
  );
}

type PendingAttachmentCardProps = {
  pending: LibraryUpload;
  width: number;
  /**
   * Reached only after a failure, since the card is disabled in other states.
   */
  onRetry: () => void;
  /**
   * Also offered only after a failure; an upload in progress has no remove button.
   */
  onRemove: () => void;
};

/** A failed upload can be tried again, or removed: some files are refused every time. */
export function PendingAttachmentCard({ pending, width, onRetry, onRemove }: PendingAttachmentCardProps) {
  const t = useText();
  const statusOf = useLocalized(uploadStatusLabel);
  // An absent status becomes an empty text, because both the spoken label and the caption need a
  // string.
  const status = statusOf(pending) ?? "";
  const hasFailed = pending.status === "failed";
  // Built once and returned either bare or with a remove button over it. The progress bar appears
  // only in the "uploading" state, where `uploadProgress` is used directly as a percentage: 40
  // fills 40% of the width. In other unfinished states the spinner stands alone.
  const card = (
    <Card
      width={width}
      className={hasFailed ? "border-destructive/40 active:opacity-70" : "border-border"}
      role={hasFailed ? "button" : undefined}
      accessible
      aria-label={t("attachments.pendingLabel", { fileName: pending.fileName, status })}
      disabled={!hasFailed}
      onPress={onRetry}
      picture={
        <>
          <Image
            source={pending.uri}
            contentFit="cover"
            style={[StyleSheet.absoluteFill, { opacity: 0.35 }]}
            accessible={false}
            aria-hidden
          />
          {hasFailed ? <Icon icon={CircleAlert} className="size-7 text-destructive" /> : <Spinner />}
          {pending.status === "uploading" && (
            <View className="absolute inset-x-0 bottom-0 h-1 bg-foreground/10">
              <View className="h-full bg-foreground" style={{ width: `${pending.uploadProgress}%` }} />
            </View>
          )}
        </>
      }
    >
      <Caption
        title={pending.fileName}
        // A known reason says itself what to do.
        detail={hasFailed && !pending.error ? t("attachments.tapToRetry", { status }) : status}
        // The reason of a failure is never cut short.
        detailLines={hasFailed ? undefined : 1}
        tone={hasFailed ? "destructive" : "muted"}
      />
    </Card>
  );
  // The remove button is a sibling of the card, not a child. The card is `accessible`, which joins
  // its content into one element for a screen reader, so a button inside could not be reached
  // separately.
  if (!hasFailed) return card;
  return (
    <View>
      {card}
      <IconButton
        icon={X}
        label={t("chat.remove", { name: pending.fileName })}
        size="xs"
        hitSlop={10}
        className="absolute top-2 right-2 size-6"
        iconClassName="size-3.5"
        onPress={onRemove}
      />
    </View>
  );
}
