import CircleAlert from "lucide-react-native/icons/circle-alert";
import FileText from "lucide-react-native/icons/file-text";
import X from "lucide-react-native/icons/x";
import type { ReactNode } from "react";
import { View } from "react-native";

import { IconButton } from "@/design/controls/icon-button";
import { HorizontalScrollView } from "@/design/lists/horizontal-scroll-view";
import { cn } from "@/design/text/cn";
import { FileName } from "@/design/text/file-name";
import { Icon } from "@/design/text/icon";
import { COMPOSER } from "@/design/theme/chat-sizes";
import { useThemeColor } from "@/design/theme/colors";
import { useText } from "@/i18n";

import { UploadRing } from "./upload-ring";
import { useStagedUpload } from "./use-staged-upload";

type Variant = "sent" | "edited" | "composer";

export type FileAttachmentsProps = {
  files: readonly { id: string; fileName: string }[];
  onRemove?: (id: string) => void;
  variant: Variant;
};

function DocumentGlyph() {
  return <Icon icon={FileText} className="size-4 text-muted-foreground" />;
}

/** The icon of a staged file, or the progress of its upload. */
function UploadGlyph({ id, fileName }: { id: string; fileName: string }) {
  const t = useText();
  const ringColor = useThemeColor("muted-foreground");
  const upload = useStagedUpload(id, fileName);
  if (upload?.status === "uploading") {
    const { progress } = upload;
    const label =
      progress === null
        ? t("chat.files.uploading")
        : t("chat.files.uploadingPercent", { percent: Math.round(progress * 100) });
    return (
      <View accessible role="img" aria-label={label}>
        <UploadRing color={ringColor} progress={progress} size={16} strokeWidth={2} />
      </View>
    );
  }
  if (upload?.status === "failed") {
    return (
      <View accessible role="img" aria-label={t("chat.files.uploadFailed")}>
        <Icon icon={CircleAlert} className="size-4 text-destructive" />
      </View>
    );
  }
  return <DocumentGlyph />;
}

/** One row that scrolls, so that many files don't fill the screen. */
const StagedRow = ({ children }: { children: ReactNode }) => (
  <HorizontalScrollView
    // The chips can be focused instead.
    tabIndex={-1}
    className="-mx-2 overflow-hidden"
    style={{ borderRadius: COMPOSER.thumbRadius }}
    contentContainerClassName="gap-2 px-2"
  >
    {children}
  </HorizontalScrollView>
);

const SentRows = ({ children }: { children: ReactNode }) => (
  <View className="flex-row flex-wrap justify-end gap-2">{children}</View>
);

const EditedRows = ({ children }: { children: ReactNode }) => (
  <View className="flex-row flex-wrap gap-2">{children}</View>
);

const VARIANTS: Record<Variant, { chip: string; radius: number; Row: (props: { children: ReactNode }) => ReactNode }> =
  {
    sent: { chip: "bg-user-bubble", radius: 12, Row: SentRows },
    edited: { chip: "bg-background", radius: COMPOSER.thumbRadius, Row: EditedRows },
    composer: { chip: "bg-muted", radius: COMPOSER.thumbRadius, Row: StagedRow },
  };

/** The files of a sent prompt, of one that is being edited, or of the composer. */
export function FileAttachments({ files, onRemove, variant }: FileAttachmentsProps) {
  const t = useText();
  const look = VARIANTS[variant];
  if (files.length === 0) return null;
  const { Row } = look;
  return (
    <Row>
      {files.map(({ id, fileName }) => (
        <View
          key={id}
          className={cn("max-w-[180px] flex-row items-center gap-2 py-2 pl-3", onRemove ? "pr-1.5" : "pr-3", look.chip)}
          style={{ borderRadius: look.radius }}
        >
          {variant === "composer" ? <UploadGlyph id={id} fileName={fileName} /> : <DocumentGlyph />}
          <FileName variant="footnote" tone="default" className="shrink">
            {fileName}
          </FileName>
          {onRemove && (
            <IconButton
              icon={X}
              label={t("chat.remove", { name: fileName })}
              variant="remove"
              size="xs"
              hitSlop={8}
              onPress={() => onRemove(id)}
            />
          )}
        </View>
      ))}
    </Row>
  );
}
