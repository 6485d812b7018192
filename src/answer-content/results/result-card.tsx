/*
 * Holds the frame, border and star that product and service cards share, so that a top pick is
 * marked alike on both.
 */
import Star from "lucide-react-native/icons/star";
import { Pressable, View, type PressableProps } from "react-native";

import { cn } from "@/design/text/cn";
import { Icon } from "@/design/text/icon";
import { useText } from "@/i18n";
import { selectedState } from "@/platform/interaction/accessibility-props";

type ResultCardProps = PressableProps & { isTopPick: boolean };

/** What the cards of all results have in common. */
export function ResultCard({ isTopPick, className, ...props }: ResultCardProps) {
  // The caller's props are spread last, so they win over the role, the selected state and the hint
  // set here. Only className is taken out beforehand, to be merged with the pressed style.
  const t = useText();
  return (
    <Pressable
      role="link"
      {...selectedState(isTopPick)}
      accessibilityHint={isTopPick ? t("chat.results.topPick") : undefined}
      className={cn("active:opacity-70", className)}
      {...props}
    />
  );
}

/**
 * Only the color depends on the pick; the border's width stays the same.
 */
export const borderOf = (isTopPick: boolean) => cn("border", isTopPick ? "border-foreground/60" : "border-border");

/** Marks the top pick where there is room for it. */
export const TopPickStar = ({ className }: { className: string }) => (
  <View
    className={cn(
      "absolute top-2 hidden size-5 items-center justify-center rounded-full bg-foreground sm:flex",
      className,
    )}
  >
    <Icon icon={Star} filled className="size-3 text-background" />
  </View>
);
