import Camera from "lucide-react-native/icons/camera";
import ImageIcon from "lucide-react-native/icons/image";
import Paperclip from "lucide-react-native/icons/paperclip";
import { useEffect, type ReactNode } from "react";
import { Pressable, View } from "react-native";

import { useSelectedModel } from "@/models/catalogue";
import { useMagicSwitch } from "@/models/magic";
import { ModelIcon, ModelIconPair } from "@/models/model-icon";
import { useModel } from "@/models/model-store";
import { Icon } from "@/design/text/icon";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text, type TextProps } from "@/design/text/text";
import { useThemeColor } from "@/design/theme/colors";
import { useText } from "@/i18n";

import { refreshCameraAccess } from "./camera/camera-access";
import { MENU } from "./panel/panel-layout";
import type { MenuAction } from "./panel/use-panel";

const SOURCES = [
  { action: "camera", icon: Camera },
  { action: "photos", icon: ImageIcon },
  { action: "files", icon: Paperclip },
] as const;

const ICON = { width: MENU.iconSize, height: MENU.iconSize };

type AttachmentMenuProps = { onSelect: (action: MenuAction) => void };

export function AttachmentMenu({ onSelect }: AttachmentMenuProps) {
  const t = useText();
  // Read ahead: when the camera's row is pressed, the panel has to know at once whether the system will ask for access.
  useEffect(() => void refreshCameraAccess(), []);

  return (
    <View style={{ paddingVertical: MENU.paddingVertical }}>
      {SOURCES.map(({ action, icon }) => (
        <MenuRow
          key={action}
          label={t(`attachments.menu.${action}`)}
          icon={<Icon icon={icon} className="text-foreground" style={ICON} />}
          onPress={() => onSelect(action)}
        />
      ))}
      <ModelRow onPress={() => onSelect("model")} />
    </View>
  );
}

type MenuRowProps = {
  label: string;
  icon: ReactNode;
  /** Shown under the label. Screen readers say `spokenLabel` in place of both. */
  detail?: ReactNode;
  spokenLabel?: string;
  onPress: () => void;
};

function MenuRow({ label, icon, detail, spokenLabel = label, onPress }: MenuRowProps) {
  return (
    <Pressable
      role="button"
      aria-label={spokenLabel}
      className="flex-row items-center active:opacity-60"
      style={{ height: MENU.itemHeight, paddingHorizontal: MENU.iconInset, gap: MENU.labelGap }}
      onPress={onPress}
    >
      <View
        className="items-center justify-center rounded-full bg-accent"
        style={{ width: MENU.iconWell, height: MENU.iconWell }}
      >
        {icon}
      </View>
      <View className="flex-1">
        <MenuText>{label}</MenuText>
        {detail}
      </View>
    </Pressable>
  );
}

function MenuText(props: TextProps) {
  return (
    <Text
      variant="body"
      tone="default"
      numberOfLines={1}
      maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}
      className="shrink"
      {...props}
    />
  );
}

const ModelName = (props: TextProps) => <MenuText variant="footnote" tone="muted" {...props} />;

/** Opens the model picker, and names the chosen models. */
function ModelRow({ onPress }: { onPress: () => void }) {
  const t = useText();
  const iconWell = useThemeColor("accent");
  const isMagic = useMagicSwitch().isEnabled;
  const selected = useSelectedModel();
  const mediaModel = useModel(({ selectedMediaModel }) => selectedMediaModel);

  const textModel = isMagic ? undefined : selected;
  const textModelName = isMagic ? t("models.magic") : textModel?.label;
  const label = t("attachments.menu.model");
  const textModelIcon = { icon: textModel?.icon };
  const spokenModel =
    textModelName && mediaModel ? t("chat.modelPair", { lead: textModelName, trail: mediaModel.label }) : textModelName;
  return (
    <MenuRow
      label={label}
      spokenLabel={spokenModel && t("attachments.menu.currentModel", { label, model: spokenModel })}
      icon={
        mediaModel ? (
          <ModelIconPair lead={textModelIcon} trail={mediaModel} size={15} ringColor={iconWell} />
        ) : (
          <ModelIcon model={textModelIcon} size={MENU.iconSize} />
        )
      }
      detail={
        textModelName && (
          <View className="flex-row gap-1">
            <ModelName>{textModelName}</ModelName>
            {mediaModel && (
              <>
                <ModelName className="shrink-0">&</ModelName>
                {/* Never cut short: the names of media models differ only at their end. */}
                <ModelName className="shrink-0">{mediaModel.label}</ModelName>
              </>
            )}
          </View>
        )
      }
      onPress={onPress}
    />
  );
}
