/*
 * Tests the panel's state logic without animations or a device. The fake motion merges each pose
 * into `pose` and keeps the callback of `open`, and the fake device answers from variables. A test
 * ends the animation with `comeToRest`, answers the camera request with `answer` and moves the
 * timers with Jest's fake clock. `open` makes a new panel and presses its plus, so each test
 * starts in the menu.
 */
import { registerComposerFocus } from "@/chat/composer/composer-focus";

import { createPanel, type PanelPose } from "./panel-state";

let pose: Partial<PanelPose>;
/** Ends the animation that closes the panel. */
let comeToRest: (() => void) | undefined;
let answerCamera: () => void;
let willAsk: boolean;
let isKeyboardUp: boolean;
const focus = jest.fn();

function open() {
  pose = {};
  comeToRest = undefined;
  const panel = createPanel(
    {
      setPose: (next) => (pose = { ...pose, ...next }),
      animatePose: (next, _spring, onRest) => {
        pose = { ...pose, ...next };
        // Opening animates `open` without a callback and so clears an older one. A pose without
        // `open`, such as the plus sliding back, leaves it alone.
        if ("open" in next) comeToRest = onRest;
      },
    },
    {
      isKeyboardVisible: () => isKeyboardUp,
      dismissKeyboard: () => {},
      willAskForCamera: () => willAsk,
      askForCamera: () => new Promise((resolve) => (answerCamera = resolve)),
    },
  );
  panel.onPlusPress();
  return { panel, now: panel.store.getState };
}

async function answer() {
  answerCamera();
  // Lets `openCamera` go on after its `await` before the test looks at the state.
  await jest.advanceTimersByTimeAsync(0);
}

beforeEach(() => {
  jest.useFakeTimers();
  willAsk = false;
  isKeyboardUp = false;
  focus.mockClear();
  // The composer counts as focused, so the panel means to give the focus back unless something
  // prevents it.
  registerComposerFocus({ focus, isFocused: () => true });
});

test("closes once its animation has ended, and gives the focus back", () => {
  const { panel, now } = open();
  expect(now().mode).toBe("menu");
  panel.dismiss();
  expect(now()).toMatchObject({ mode: "menu", closing: true });
  comeToRest?.();
  expect(now()).toMatchObject({ mode: "closed", closing: false, restCount: 1 });
  expect(focus).toHaveBeenCalledTimes(1);
  // Would run the 1200 ms fallback and count a second close if finishing hadn't cancelled it.
  jest.runAllTimers();
  expect(now().restCount).toBe(1);
});

test("goes one step back when the keyboard beneath it closes, and doesn't open the keyboard again", async () => {
  isKeyboardUp = true;
  const { panel, now } = open();
  void panel.openCamera();
  await answer();
  panel.onKeyboardHide();
  expect(now()).toMatchObject({ mode: "menu", closing: false });
  // `overKeyboard` is set on opening and still holds, so the second call closes the menu.
  panel.onKeyboardHide();
  comeToRest?.();
  expect(now().mode).toBe("closed");
  expect(focus).not.toHaveBeenCalled();
});

test("closes without its animation, too", () => {
  const { panel, now } = open();
  panel.dismiss();
  // `comeToRest` is never called here, so the fallback has to finish the close.
  jest.advanceTimersByTime(1200);
  expect(now().mode).toBe("closed");
});

test("a press while it closes opens it again for good", () => {
  const { panel, now } = open();
  panel.dismiss();
  // Kept because reopening clears `comeToRest`. The close was move 2 and the reopening is move 3,
  // so this callback finds itself outdated.
  const endOfClose = comeToRest;
  panel.onPlusPress();
  endOfClose?.();
  jest.runAllTimers();
  expect(now()).toMatchObject({ mode: "menu", closing: false, restCount: 0 });
  expect(pose).toMatchObject({ open: 1, plusOut: 1 });
});

test.each([
  { name: "while it is open", isClosing: false },
  { name: "while it closes", isClosing: true },
])("closes for another screen $name, without opening the keyboard again", ({ isClosing }) => {
  const { panel } = open();
  if (isClosing) panel.dismiss();
  // A panel that is already closing returns false, yet the call still cancels the return of the
  // focus.
  expect(panel.leave()).toBe(!isClosing);
  expect(panel.leave()).toBe(false);
  jest.runAllTimers();
  expect(focus).not.toHaveBeenCalled();
});

test("turns into the camera and back", async () => {
  const { panel, now } = open();
  void panel.openCamera();
  // Returns early, as the first call is still waiting for its answer.
  void panel.openCamera();
  await answer();
  expect(now()).toMatchObject({ mode: "camera", isCameraMounted: true });
  panel.backToMenu();
  expect(now()).toMatchObject({ mode: "menu", isCameraMounted: true });
  jest.advanceTimersByTime(150);
  expect(now().isCameraMounted).toBe(false);
});

test("closes while the system asks for the camera, and opens again with it", async () => {
  willAsk = true;
  const { panel, now } = open();
  void panel.openCamera();
  // `openCamera` runs up to its `await` at once, so the close has already begun. Finishing it
  // doesn't raise the move count, and the answer stays valid.
  comeToRest?.();
  expect(now().mode).toBe("closed");
  await answer();
  expect(now()).toMatchObject({ mode: "camera", closing: false });
  expect(pose).toMatchObject({ open: 1, morph: 1, cameraOpacity: 1 });
});

test("an answer about the camera that comes too late changes nothing", async () => {
  willAsk = true;
  const { panel, now } = open();
  void panel.openCamera();
  comeToRest?.();
  // Raises the move count from 2 to 3, so the answer no longer matches the move it was asked in.
  panel.onPlusPress();
  await answer();
  expect(now()).toMatchObject({ mode: "menu", isCameraMounted: false });
});

test("after a photo has flown out, it finishes closing only once", async () => {
  const { panel, now } = open();
  void panel.openCamera();
  await answer();
  panel.collapseForLeave();
  // The collapse passes no callback: `resetAfterLeave` finishes it and cancels the fallback.
  expect(comeToRest).toBeUndefined();
  panel.resetAfterLeave();
  jest.runAllTimers();
  expect(now()).toMatchObject({ mode: "closed", restCount: 1 });
});
