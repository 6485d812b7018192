import { useCSSVariable } from "uniwind";

import { useThemeColor } from "@/design/theme/colors";

/** Browsers only: a phone's header keeps this distance from the edges by itself. */
const sides = { headerLeftContainerStyle: { paddingStart: 16 }, headerRightContainerStyle: { paddingEnd: 16 } };

/** The look that the headers of all stacks share. */
export function useHeaderOptions() {
  const [semibold, bold] = useCSSVariable(["--font-semibold", "--font-bold"]);
  return {
    ...sides,
    headerTintColor: useThemeColor("foreground"),
    headerStyle: { backgroundColor: useThemeColor("background") },
    headerTitleStyle: { fontFamily: String(semibold) },
    headerLargeTitleStyle: { fontFamily: String(bold) },
    headerShadowVisible: false,
    headerLargeTitleShadowVisible: false,
    headerBackButtonDisplayMode: "minimal",
  } as const;
}
