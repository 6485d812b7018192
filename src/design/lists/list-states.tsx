/*
 * Draws what a list shows in place of rows: a spinner, a text for an empty result, or an error
 * with a button to try again. The views keep no state; whoever renders them decides which one
 * applies. They share the top padding `pt-32`, so that their content starts at the same height
 * when one replaces another.
 */
import { useEffect } from "react";
import { View } from "react-native";

import { useText } from "@/i18n";
import { announce } from "@/platform/interaction/announce";

import { Button } from "../controls/button";
import { Spinner } from "../controls/spinner";
import { cn } from "../text/cn";
import { Icon, type IconGlyph } from "../text/icon";
import { Text } from "../text/text";

export function ListLoading({ className }: { className?: string }) {
  return (
    <View className={cn("items-center pt-32", className)}>
      <Spinner />
    </View>
  );
}

type ListEmptyProps = { icon?: IconGlyph; title?: string; description: string; className?: string };

export function ListEmpty({ icon, title, description, className }: ListEmptyProps) {
  // Announced on mount and again when the text changes, not on each render. The title isn't part
  // of it.
  useEffect(() => announce(description), [description]);
  return (
    <View className={cn("items-center gap-2 px-10 pt-32", className)}>
      {icon && <Icon icon={icon} className="size-10 text-muted-foreground" strokeWidth={1.5} />}
      {title !== undefined && (
        <Text variant="title-3" weight="semibold" tone="default" className="text-center">
          {title}
        </Text>
      )}
      <Text variant={title === undefined ? "body" : "subhead"} tone="muted" className="text-center">
        {description}
      </Text>
    </View>
  );
}

type ListErrorProps = { message: string; onRetry: () => void; className?: string };

/**
 * Unlike the empty view this makes no announcement of its own: the message is a polite live
 * region.
 */
export function ListError({ message, onRetry, className }: ListErrorProps) {
  const t = useText();
  return (
    <View className={cn("items-center gap-3 px-10 pt-32", className)}>
      <Text variant="body" tone="muted" className="text-center" accessibilityLiveRegion="polite">
        {message}
      </Text>
      <Button label={t("common.tryAgain")} variant="secondary" size="sm" onPress={onRetry} />
    </View>
  );
}
