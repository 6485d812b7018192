import { Image } from "expo-image";
import { View } from "react-native";

import { useThemeColor } from "@/design/theme/colors";
import { ZEPHAL_ICON_URL } from "@/platform/settings";

/** The address of a model's icon. Without one, the assistant's own icon is shown, as for magic. */
export type ModelIconSource = {
  icon?: string;
};

type ModelIconProps = {
  model: ModelIconSource;
  size?: number;
  /** How long another icon takes to replace this one, in ms. */
  fadeMs?: number;
};

const cornerRadius = (size: number) => Math.round(size * 0.15);

/** A model's logo. Screen readers skip it, since the model's name is always next to it. */
export function ModelIcon({ model, size = 28, fadeMs = 0 }: ModelIconProps) {
  return (
    <Image
      source={model.icon || ZEPHAL_ICON_URL}
      style={{ width: size, height: size, borderRadius: cornerRadius(size) }}
      contentFit="contain"
      transition={fadeMs}
      accessible={false}
      aria-hidden
    />
  );
}

type ModelIconPairProps = {
  lead: ModelIconSource;
  /** Drawn partly over the lead. */
  trail: ModelIconSource;
  size?: number;
  /** The colour of the background behind the pair. */
  ringColor?: string;
};

/** The icons of the text model (lead) and of the model for images or videos (trail). */
export function ModelIconPair({ lead, trail, size = 18, ringColor }: ModelIconPairProps) {
  const background = useThemeColor("background");
  const ring = Math.max(1.5, Math.round(size * 0.1));
  return (
    <View className="flex-row items-center">
      <ModelIcon model={lead} size={size} />
      <View
        style={{
          padding: ring,
          marginLeft: -Math.round(size * 0.3),
          borderRadius: cornerRadius(size + 2 * ring),
          backgroundColor: ringColor ?? background,
        }}
      >
        <ModelIcon model={trail} size={size} />
      </View>
    </View>
  );
}
