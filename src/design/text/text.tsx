import type { ComponentPropsWithRef } from "react";
import { Text as PlatformText, TextInput as PlatformTextInput } from "react-native";

import { cn } from "./cn";
import { keepWordsWhole } from "./whole-words";

/** How far the system's font size may enlarge the short texts of controls, so that they stay in their shapes. */
export const CHROME_MAX_FONT_SIZE_MULTIPLIER = 1.3;

const VARIANTS = {
  "title-1": "text-title-1",
  "title-2": "text-title-2",
  "title-3": "text-title-3",
  body: "text-body",
  prose: "text-prose",
  callout: "text-callout",
  subhead: "text-subhead",
  footnote: "text-footnote",
  "prose-footnote": "text-prose-footnote",
  caption: "text-caption",
  "caption-2": "text-caption-2",
};

const TONES = {
  default: "text-foreground",
  muted: "text-muted-foreground",
  inverse: "text-background",
  destructive: "text-destructive",
  success: "text-success",
  warning: "text-warning",
  info: "text-info",
  "on-fill": "text-white",
};

const WEIGHTS = {
  regular: "font-sans",
  medium: "font-medium",
  semibold: "font-semibold",
  bold: "font-bold",
};

export type TextVariant = keyof typeof VARIANTS;
export type TextTone = keyof typeof TONES;
export type TextWeight = keyof typeof WEIGHTS;

type TextLook = { variant?: TextVariant; tone?: TextTone; weight?: TextWeight; className?: string };

export type TextProps = ComponentPropsWithRef<typeof PlatformText> & TextLook;
export type TextInputProps = ComponentPropsWithRef<typeof PlatformTextInput> & TextLook;

function textClasses({ variant, tone, weight = "regular", className }: TextLook): string {
  return cn(WEIGHTS[weight], variant && VARIANTS[variant], tone && TONES[tone], className);
}

export function Text({ variant, tone, weight, className, ...props }: TextProps) {
  return <PlatformText className={textClasses({ variant, tone, weight, className })} {...keepWordsWhole(props)} />;
}

/** A field without a frame. The view around it shows the focus, so the browser's own focus ring is switched off. */
export function TextInput({ variant = "body", tone = "default", weight, className, ...props }: TextInputProps) {
  return (
    <PlatformTextInput
      className={textClasses({ variant, tone, weight, className: cn("web:outline-none", className) })}
      placeholderTextColorClassName="accent-muted-foreground"
      cursorColorClassName="accent-foreground"
      selectionHandleColorClassName="accent-foreground"
      // A stronger colour would make the selected text unreadable.
      selectionColorClassName="accent-foreground/20"
      {...props}
    />
  );
}
