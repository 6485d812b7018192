import type { ReactNode } from "react";
import { Pressable, type PressableProps } from "react-native";

import { cn } from "@/design/text/cn";
import { Text } from "@/design/text/text";

/** The measures that all rows of the drawer and of its lists share. */
export const DRAWER_ROW = "mx-2 my-0.5 min-h-12 flex-row items-center rounded-[10px]";

type DrawerRowProps = Omit<PressableProps, "children"> & {
  icon: ReactNode;
  label: string;
  trailing?: ReactNode;
  className?: string;
};

export function DrawerRow({ icon, label, trailing, className, ...props }: DrawerRowProps) {
  return (
    <Pressable role="button" className={cn(DRAWER_ROW, "gap-3 px-4 active:bg-accent", className)} {...props}>
      {icon}
      <Text variant="body" tone="default" numberOfLines={1} className="flex-1">
        {label}
      </Text>
      {trailing}
    </Pressable>
  );
}
