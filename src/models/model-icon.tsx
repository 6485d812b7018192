import { Image } from "expo-image";
import { View } from "react-native";

import { useThemeColor } from "@/design/theme/colors";
import { ZEPHAL_ICON_URL } from "@/platform/settings";

/** What is drawn of a model. Without an icon it is the assistant itself, which chooses a model. */
export type ModelFace = {
  icon?: string;
};

type ModelIconProps = {
  model: ModelFace;
  size?: number;
  /** How long another icon takes to replace this one, in ms. */
  fadeMs?: number;
};

const cornerRadius = (size: number) => Math.round(size * 0.15);

/** A model's logo. What stands beside it names the model. */
export function ModelIcon({ model, size = 28, fadeMs = 0 }: ModelIconProps) {
  return (
    <Image
      source={model.icon || ZEPHAL_ICON_URL}
      style={{ width: size, height: size, borderRadius: cornerRadius(size) }}
      contentFit="contain"
      transition={fadeMs}
      accessible={false}
      aria-hidden
      accessibilityIgnoresInvertColors
    />
  );
}

type ModelIconPairProps = {
  lead: ModelFace;
  /** Lies partly over the lead. */
  trail: ModelFace;
  size?: number;
  /** The colour of the ground on which the pair stands. */
  ringColor?: string;
};

/** The model that answers with the one that makes its images or videos. */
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
