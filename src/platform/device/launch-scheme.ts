import { requireOptionalNativeModule } from "expo";

type LaunchScheme = { setScheme: (scheme: "system" | "light" | "dark") => Promise<void> };

/** The scheme of the screen that the system shows while it starts the app, from the next start on. */
export const setLaunchScheme: LaunchScheme["setScheme"] = async (scheme) =>
  requireOptionalNativeModule<LaunchScheme>("LaunchScheme")?.setScheme(scheme);
