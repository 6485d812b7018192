import { setBackgroundColorAsync } from "expo-system-ui";
import { useEffect } from "react";

import { useThemeColor } from "@/design/theme/colors";

/** The window behind the app shows through while it turns or resizes, so it takes the app's colour. */
export function useSystemBackgroundColor(): void {
  const color = useThemeColor("background");
  useEffect(() => {
    setBackgroundColorAsync(color).catch(() => undefined);
  }, [color]);
}
