import { createStore } from "zustand/vanilla";

import { focusComposer, isComposerFocused } from "@/chat/composer/composer-focus";
import { SPRING, type SpringPreset } from "@/design/theme/springs";
import { analytics } from "@/utils/analytics";
import { hapticSelect } from "@/utils/haptics";

/** How the panel is drawn, each value from 0 to 1. */
export type PanelPose = {
  /** From a circle on the plus button to the whole panel. */
  open: number;
  /** How far the composer's plus has slid out of its button. */
  plusOut: number;
  /** From the menu to the camera. */
  morph: number;
  menuOpacity: number;
  cameraOpacity: number;
};

/** Draws the panel's moves. It is passed in, so that tests need no animations. */
export type PanelMotion = {
  setPose: (pose: Partial<PanelPose>) => void;
  /** Calls `onRest` when the animation of `open` has ended, but not if another one has replaced it. */
  animatePose: (pose: Partial<PanelPose>, spring: SpringPreset, onRest?: () => void) => void;
};

export type PanelState = {
  /** Keeps its value while a close is under way. */
  mode: "closed" | "menu" | "camera";
  /** Stays true until the camera has faded out. */
  isCameraMounted: boolean;
  closing: boolean;
  /** The keyboard was up when the panel opened, so the panel lies over it. */
  overKeyboard: boolean;
  /** How often the panel has closed. The composer draws its plus button anew each time. */
  restCount: number;
};

/** What the panel needs of the device. */
export type PanelDevice = {
  isKeyboardVisible: () => boolean;
  dismissKeyboard: () => void;
  /** Whether the system will ask the user before the camera can be shown. */
  willAskForCamera: () => boolean;
  /** Resolves once the camera may be shown, also when access was refused. */
  askForCamera: () => Promise<void>;
};

const MENU: PanelPose = { open: 1, plusOut: 1, morph: 0, menuOpacity: 1, cameraOpacity: 0 };
const CAMERA: PanelPose = { open: 1, plusOut: 1, morph: 1, menuOpacity: 0, cameraOpacity: 1 };
const CLOSED: PanelPose = { open: 0, plusOut: 0, morph: 0, menuOpacity: 1, cameraOpacity: 0 };

/** The time in which menu and camera fade into each other. */
export const CROSSFADE_MS = 150;
/** Ends a close whose animation was interrupted and so never reports its end. */
const CLOSE_FALLBACK_MS = 1200;

/** Decides what the panel shows and when it moves there. */
export function createPanel({ setPose, animatePose }: PanelMotion, device: PanelDevice) {
  const store = createStore<PanelState>()(() => ({
    mode: "closed",
    isCameraMounted: false,
    closing: false,
    overKeyboard: false,
    restCount: 0,
  }));
  const { getState, setState } = store;

  /** Counts openings and closings. A callback that belongs to an earlier one is outdated and does nothing. */
  let moveCount = 0;
  let refocusesComposer = false;
  let isOpeningCamera = false;
  let closeFallback: ReturnType<typeof setTimeout> | undefined;
  let cameraRemoval: ReturnType<typeof setTimeout> | undefined;

  function cancelTimers() {
    clearTimeout(closeFallback);
    clearTimeout(cameraRemoval);
  }

  function finishClosing() {
    cancelTimers();
    setState(({ restCount }) => ({ mode: "closed", isCameraMounted: false, closing: false, restCount: restCount + 1 }));
    setPose({ open: 0, morph: 0, menuOpacity: 1, cameraOpacity: 0 });
    animatePose({ plusOut: 0 }, SPRING.panelOut);
    if (refocusesComposer) focusComposer();
    refocusesComposer = false;
  }

  function startClosing(pose: Partial<PanelPose>, spring: SpringPreset, finishesWithSpring: boolean) {
    const started = ++moveCount;
    const finishIfCurrent = () => {
      if (started === moveCount) finishClosing();
    };
    setState({ closing: true });
    animatePose(pose, spring, finishesWithSpring ? finishIfCurrent : undefined);
    clearTimeout(closeFallback);
    closeFallback = setTimeout(finishIfCurrent, CLOSE_FALLBACK_MS);
  }

  const close = () => startClosing(CLOSED, SPRING.panelOut, true);

  function open() {
    moveCount++;
    cancelTimers();
    hapticSelect();
    refocusesComposer = isComposerFocused();
    setState({ mode: "menu", isCameraMounted: false, closing: false, overKeyboard: device.isKeyboardVisible() });
    setPose({ morph: 0, menuOpacity: 1, cameraOpacity: 0 });
    animatePose({ open: 1, plusOut: 1 }, SPRING.panel);
  }

  function reopen() {
    moveCount++;
    clearTimeout(closeFallback);
    hapticSelect();
    setState({ mode: "menu", closing: false });
    animatePose(MENU, SPRING.panel);
  }

  const isOpen = () => getState().mode !== "closed" && !getState().closing;

  function dismiss() {
    if (isOpen()) close();
  }

  function turnToCamera() {
    clearTimeout(cameraRemoval);
    setState({ mode: "camera", isCameraMounted: true });
    animatePose(CAMERA, SPRING.panel);
  }

  function backToMenu() {
    if (getState().closing) return;
    setState({ mode: "menu" });
    animatePose(MENU, SPRING.panel);
    clearTimeout(cameraRemoval);
    cameraRemoval = setTimeout(() => setState({ isCameraMounted: false }), CROSSFADE_MS);
  }

  function openIntoCamera() {
    moveCount++;
    cancelTimers();
    setState({ mode: "camera", isCameraMounted: true, closing: false, overKeyboard: device.isKeyboardVisible() });
    setPose({ morph: 1, menuOpacity: 0, cameraOpacity: 1 });
    animatePose({ open: 1, plusOut: 1 }, SPRING.panel);
  }

  return {
    store,
    isOpen,
    dismiss,

    onPlusPress() {
      const { closing, mode } = getState();
      if (closing) return reopen();
      if (mode !== "closed") return close();
      analytics.track({ name: "open_file_selector" });
      open();
    },

    backToMenu,

    /** The back button closes a keyboard beneath the panel first, though the press was meant for the panel. */
    onKeyboardHide() {
      if (!isOpen() || !getState().overKeyboard) return;
      refocusesComposer = false;
      if (getState().mode === "menu") close();
      else backToMenu();
    },

    /** Closes for a picker or another screen. Returns false if the panel was not open. */
    leave(): boolean {
      refocusesComposer = false;
      if (!isOpen()) return false;
      close();
      setPose({ plusOut: 0 });
      return true;
    },

    /** If the system has to ask for access, the panel closes meanwhile and opens again with the camera. */
    async openCamera() {
      if (!isOpen() || isOpeningCamera) return;
      isOpeningCamera = true;
      const willAsk = device.willAskForCamera();
      if (willAsk) {
        refocusesComposer = false;
        device.dismissKeyboard();
        close();
      }
      const started = moveCount;
      await device.askForCamera();
      isOpeningCamera = false;
      if (started !== moveCount) return;
      if (willAsk) openIntoCamera();
      else turnToCamera();
    },

    /** Shrinks while a photo flies out of the panel; `resetAfterLeave` ends it. */
    collapseForLeave: () => startClosing({ open: 0, plusOut: 0, morph: 0, cameraOpacity: 0 }, SPRING.attach, false),

    resetAfterLeave() {
      moveCount++;
      finishClosing();
    },

    /** For unmounting: callbacks that are still to come do nothing. */
    stop() {
      moveCount++;
      cancelTimers();
    },
  };
}
