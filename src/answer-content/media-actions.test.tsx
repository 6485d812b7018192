/*
 * Presses the save and share buttons over mocked media functions and a mocked alert. The first
 * test holds a save open to show that further presses are ignored until it settles; the table
 * makes saving and sharing fail and expects a notice after each press. Timers are fake, so a test
 * has to call wait for promises and delays to pass.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";

import { showAlert } from "@/design/dialogs/show-alert";
import { deviceLog } from "@/platform/device/device-log";
import { saveMedia, shareMedia } from "@/platform/media/media-file";

import { MediaActions } from "./media-actions";

jest.mock("@/design/dialogs/show-alert", () => ({ showAlert: jest.fn() }));
jest.mock("@/platform/media/media-file", () => ({ saveMedia: jest.fn(), shareMedia: jest.fn() }));

const FILE = { name: "cat.png", source: "https://a.example/cat.png" };
const button = (name: "Save to photos" | "Share image") => screen.getByRole("button", { name });
const isBusy = (name: Parameters<typeof button>[0]) =>
  button(name).props["aria-busy"] ?? button(name).props.accessibilityState?.busy;
/**
 * Inside act, so that state changes set off by timers and promises are rendered before the next
 * check.
 */
const wait = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

beforeEach(() => {
  jest.useFakeTimers();
  // Forgets the calls but keeps return values set by an earlier test, so a test sets the ones it
  // needs.
  jest.clearAllMocks();
  jest.spyOn(deviceLog, "error").mockImplementation(() => {});
  render(<MediaActions file={FILE} kind="image" />);
});

test("one thing is done at a time", async () => {
  let finish = (_isSaved: boolean) => {};
  // A promise runs its executor at once, so finish already holds the resolver when the button is
  // pressed.
  jest.mocked(saveMedia).mockReturnValue(new Promise((resolve) => (finish = resolve)));
  fireEvent.press(button("Save to photos"));
  fireEvent.press(button("Save to photos"));
  fireEvent.press(button("Share image"));
  expect(saveMedia).toHaveBeenCalledTimes(1);
  expect(shareMedia).not.toHaveBeenCalled();
  expect(isBusy("Save to photos")).toBe(true);

  finish(true);
  await wait(0);
  expect(isBusy("Save to photos")).toBe(false);

  // The tick that shows a saved picture ends while the next thing is still under way.
  jest.mocked(shareMedia).mockReturnValue(new Promise(() => {}));
  fireEvent.press(button("Share image"));
  await wait(2000);
  expect(isBusy("Share image")).toBe(true);
});

test.each([
  {
    name: "no access to the photos",
    press: "Save to photos",
    // False stands for refused access, which has its own notice; a rejection stands for a save
    // that failed.
    prepare: () => jest.mocked(saveMedia).mockResolvedValue(false),
    told: { title: "Photos access needed", message: "Allow Zephal to add photos in Settings to save images." },
  },
  {
    name: "a picture that can't be saved",
    press: "Save to photos",
    prepare: () => jest.mocked(saveMedia).mockRejectedValue(new Error("404")),
    told: { title: "Couldn't save image", message: "Please try again." },
  },
  {
    name: "a picture that can't be shared",
    press: "Share image",
    prepare: () => jest.mocked(shareMedia).mockRejectedValue(new Error("404")),
    told: { title: "Couldn't share image", message: "Please try again." },
  },
] as const)("$name shows a notice, and can be tried again", async ({ press, prepare, told }) => {
  prepare();
  fireEvent.press(button(press));
  await wait(0);
  expect(showAlert).toHaveBeenCalledWith(told);
  fireEvent.press(button(press));
  await wait(0);
  // The mocked result stays, so the second press fails too. Its notice proves that the first
  // failure left the button usable.
  expect(showAlert).toHaveBeenCalledTimes(2);
});
