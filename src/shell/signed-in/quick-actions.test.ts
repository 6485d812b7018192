/*
 * Checks that a launch action opens help only once for each run that set it.
 */
import { openLink } from "@/platform/links/open-link";

import { openLaunchHelp } from "./quick-actions";

// With an empty module there is no initial action when quick-actions loads.
jest.mock("expo-quick-actions", () => ({}));
jest.mock("@/platform/links/open-link", () => ({ openLink: jest.fn() }));

test("an action that started the app opens help once, also when Android reports it again", () => {
  // Only `run` differs between actions, so it alone decides what counts as a repeat.
  const action = (run: string) => ({ id: "help", title: "Get help", params: { run } });
  openLaunchHelp(action("monday"));
  openLaunchHelp(action("monday"));
  expect(openLink).toHaveBeenCalledTimes(1);
  openLaunchHelp(action("tuesday"));
  expect(openLink).toHaveBeenCalledTimes(2);
});
