import { View } from "react-native";

import { IconButton, type IconButtonProps } from "@/design/controls/icon-button";
import { Icon, type IconGlyph } from "@/design/text/icon";

/** A button below an answer. */
export const ActionButton = (props: IconButtonProps) => (
  <IconButton variant="quiet" size="sm" hitSlop={{ top: 8, bottom: 8, left: 4, right: 4 }} {...props} />
);

/** Replaces the button of an action that can be done only once, such as a rating. */
export const DoneAction = ({ icon, label }: { icon: IconGlyph; label: string }) => (
  <View role="img" accessible aria-label={label} className="size-8 items-center justify-center rounded-full bg-muted">
    <Icon icon={icon} filled strokeWidth={1.9} className="size-[17px] text-foreground" />
  </View>
);
