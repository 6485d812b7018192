import { useCSSVariable } from "uniwind";

import { useThemeColor } from "@/design/theme/colors";

/** The look that the headers of all stacks share. */
export function useHeaderOptions() {
  const [semibold, bold] = useCSSVariable(["--font-semibold", "--font-bold"]);
  return {
    headerTintColor: useThemeColor("foreground"),
    headerStyle: { backgroundColor: useThemeColor("background") },
    headerTitleStyle: { fontFamily: String(semibold) },
    headerLargeTitleStyle: { fontFamily: String(bold) },
    headerShadowVisible: false,
    headerLargeTitleShadowVisible: false,
    headerBackButtonDisplayMode: "minimal",
  } as const;
}
