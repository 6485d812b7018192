import { requireOptionalNativeModule } from "expo";

type LaunchScheme = { setScheme: (scheme: "system" | "light" | "dark") => Promise<void> };

/** Sets the colour scheme of the launch screen, which the system shows while the app starts. */
export const setLaunchScheme: LaunchScheme["setScheme"] = async (scheme) =>
  requireOptionalNativeModule<LaunchScheme>("LaunchScheme")?.setScheme(scheme);
