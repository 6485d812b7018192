/*
 * Draws the signed-in user's round mark, alone or as a button that leads on through `onPress`.
 * `AccountMark` takes the name, initials and photo from `useAccountIdentity` and prefers the
 * photo. Its variant selects the text style and the frame from two tables, while the size comes
 * from the caller. `AccountAvatar` wraps the same mark in a pressable and gives it a spoken label.
 */
import { Image } from "expo-image";
import { Pressable, View } from "react-native";

import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text, type TextVariant, type TextWeight } from "@/design/text/text";
import { useText } from "@/i18n";

import { useAccountIdentity } from "./account-identity";

type MarkVariant = "bare" | "button" | "disc";
type AccountMarkProps = { size: number; variant?: MarkVariant };

/**
 * The `Record` type makes the type checker ask for an entry here and in `FRAMES` when a variant is
 * added.
 */
const INITIALS: Record<MarkVariant, { variant: TextVariant; weight: TextWeight }> = {
  bare: { variant: "caption", weight: "semibold" },
  button: { variant: "subhead", weight: "medium" },
  disc: { variant: "body", weight: "medium" },
};
const FRAMES: Record<MarkVariant, string> = { bare: "", button: "border border-border bg-card", disc: "bg-accent" };

/** The user's photo in a circle, or their initials. */
export function AccountMark({ size, variant = "bare" }: AccountMarkProps) {
  const { name, initials, pictureUrl } = useAccountIdentity();
  // Leaves a ring of the card's color around the photo: a button of size 40 has an inset of 6 and
  // a photo of 28.
  const inset = variant === "button" ? Math.round(size * 0.16) : 0;
  const inner = size - 2 * inset;
  return (
    <View
      className={`items-center justify-center overflow-hidden rounded-full ${FRAMES[variant]}`}
      style={{ width: size, height: size }}
    >
      {pictureUrl ? (
        <Image
          source={pictureUrl}
          style={{ width: inner, height: inner, borderRadius: inner / 2 }}
          contentFit="cover"
          cachePolicy="memory-disk"
          transition={120}
          accessibilityLabel={name}
        />
      ) : (
        <Text
          {...INITIALS[variant]}
          aria-hidden
          tone="default"
          numberOfLines={1}
          adjustsFontSizeToFit
          maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}
        >
          {initials}
        </Text>
      )}
    </View>
  );
}

/**
 * The label names the account, since the initials inside are hidden from screen readers.
 */
export function AccountAvatar({ onPress, ...mark }: AccountMarkProps & { onPress: () => void }) {
  const t = useText();
  const { name } = useAccountIdentity();
  return (
    <Pressable
      role="button"
      aria-label={t("app.accountSettings", { name })}
      hitSlop={8}
      className="active:opacity-70"
      onPress={onPress}
    >
      <AccountMark {...mark} />
    </Pressable>
  );
}
