import Flame from "lucide-react-native/icons/flame";
import { View } from "react-native";

import { Icon } from "@/design/text/icon";
import { useText } from "@/i18n";

import type { TokenBurn } from "./media-models";

const LEVELS: readonly TokenBurn[] = [1, 2, 3];
const NAMES = { 1: "light", 2: "moderate", 3: "heavy" } as const;

/** Shows with one to three flames how fast a model uses up the user's quota. */
export function TokenBurnMeter({ level }: { level: TokenBurn }) {
  const t = useText();
  return (
    <View accessible role="img" aria-label={t(`models.tokenUsage.${NAMES[level]}`)} className="shrink-0 flex-row">
      {LEVELS.map((flame) => (
        <Icon
          key={flame}
          icon={Flame}
          filled={flame <= level}
          className={flame <= level ? "size-3.5 text-muted-foreground" : "size-3.5 text-border"}
        />
      ))}
    </View>
  );
}
