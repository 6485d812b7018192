import { createStore } from "zustand/vanilla";

import { focusComposer, isComposerFocused } from "@/chat/composer/composer-focus";
import { SPRING, type SpringPreset } from "@/design/theme/springs";
import { analytics } from "@/utils/analytics";
import { hapticSelect } from "@/utils/haptics";

/** Where the panel stands, each from 0 to 1. */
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

/** Moves the panel. Whoever decides on the moves needs to know nothing of how they are drawn. */
export type PanelMotion = {
  jump: (pose: Partial<PanelPose>) => void;
  /** Tells when `open` has come to rest, unless another move cuts in. */
  glide: (pose: Partial<PanelPose>, spring: SpringPreset, onRest?: () => void) => void;
};

export type PanelState = {
  /** Keeps its value while a close is under way. */
  mode: "closed" | "menu" | "camera";
  /** The camera stays until it has faded out. */
  holdsCamera: boolean;
  closing: boolean;
  /** The keyboard was up when the panel opened, so the panel lies over it. */
  overKeyboard: boolean;
  /** Grows each time the panel has come to rest. */
  restCount: number;
};

/** What the panel needs of the phone. */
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

/** In which menu and camera take each other's place. */
export const CROSSFADE_MS = 150;
/** By then a close counts as done, whatever became of its animation. */
const CLOSE_FALLBACK_MS = 1200;

/** Decides what the panel shows and when it moves there. */
export function createPanel({ jump, glide }: PanelMotion, device: PanelDevice) {
  const store = createStore<PanelState>()(() => ({
    mode: "closed",
    holdsCamera: false,
    closing: false,
    overKeyboard: false,
    restCount: 0,
  }));
  const now = store.getState;
  const change = store.setState;

  /** Counts the moves that make void whatever earlier ones left to be done. */
  let move = 0;
  let refocuses = false;
  let isPreparing = false;
  let closeFallback: ReturnType<typeof setTimeout> | undefined;
  let cameraRemoval: ReturnType<typeof setTimeout> | undefined;

  function cancelTimers() {
    clearTimeout(closeFallback);
    clearTimeout(cameraRemoval);
  }

  function rest() {
    cancelTimers();
    change(({ restCount }) => ({ mode: "closed", holdsCamera: false, closing: false, restCount: restCount + 1 }));
    jump({ open: 0, morph: 0, menuOpacity: 1, cameraOpacity: 0 });
    glide({ plusOut: 0 }, SPRING.panelOut);
    if (refocuses) focusComposer();
    refocuses = false;
  }

  function startClosing(pose: Partial<PanelPose>, spring: SpringPreset, restsWithSpring: boolean) {
    const started = ++move;
    const restIfCurrent = () => {
      if (started === move) rest();
    };
    change({ closing: true });
    glide(pose, spring, restsWithSpring ? restIfCurrent : undefined);
    clearTimeout(closeFallback);
    closeFallback = setTimeout(restIfCurrent, CLOSE_FALLBACK_MS);
  }

  const close = () => startClosing(CLOSED, SPRING.panelOut, true);

  function open() {
    move++;
    cancelTimers();
    hapticSelect();
    refocuses = isComposerFocused();
    change({ mode: "menu", holdsCamera: false, closing: false, overKeyboard: device.isKeyboardVisible() });
    jump({ morph: 0, menuOpacity: 1, cameraOpacity: 0 });
    glide({ open: 1, plusOut: 1 }, SPRING.panel);
  }

  function reopen() {
    move++;
    clearTimeout(closeFallback);
    hapticSelect();
    change({ mode: "menu", closing: false });
    glide(MENU, SPRING.panel);
  }

  const isOpen = () => now().mode !== "closed" && !now().closing;

  function dismiss() {
    if (isOpen()) close();
  }

  function turnToCamera() {
    clearTimeout(cameraRemoval);
    change({ mode: "camera", holdsCamera: true });
    glide(CAMERA, SPRING.panel);
  }

  function backToMenu() {
    if (now().closing) return;
    change({ mode: "menu" });
    glide(MENU, SPRING.panel);
    clearTimeout(cameraRemoval);
    cameraRemoval = setTimeout(() => change({ holdsCamera: false }), CROSSFADE_MS);
  }

  function openIntoCamera() {
    move++;
    cancelTimers();
    change({ mode: "camera", holdsCamera: true, closing: false, overKeyboard: device.isKeyboardVisible() });
    jump({ morph: 1, menuOpacity: 0, cameraOpacity: 1 });
    glide({ open: 1, plusOut: 1 }, SPRING.panel);
  }

  return {
    store,
    isOpen,
    dismiss,

    onPlusPress() {
      const { closing, mode } = now();
      if (closing) return reopen();
      if (mode !== "closed") return close();
      analytics.track({ name: "open_file_selector" });
      open();
    },

    backToMenu,

    /** The keyboard beneath takes the first press of the back button, which was meant for the panel. */
    onKeyboardHide() {
      if (!isOpen() || !now().overKeyboard) return;
      refocuses = false;
      if (now().mode === "menu") close();
      else backToMenu();
    },

    /** Makes way for a picker or another screen. False when there is nothing to close. */
    leave(): boolean {
      refocuses = false;
      if (!isOpen()) return false;
      close();
      jump({ plusOut: 0 });
      return true;
    },

    /** The panel stands aside while the system asks for access, and comes back with the camera. */
    async openCamera() {
      if (!isOpen() || isPreparing) return;
      isPreparing = true;
      const willAsk = device.willAskForCamera();
      if (willAsk) {
        refocuses = false;
        device.dismissKeyboard();
        close();
      }
      const started = move;
      await device.askForCamera();
      isPreparing = false;
      if (started !== move) return;
      if (willAsk) openIntoCamera();
      else turnToCamera();
    },

    /** Shrinks while a photo flies out of the panel; `resetAfterLeave` ends it. */
    collapseForLeave: () => startClosing({ open: 0, plusOut: 0, morph: 0, cameraOpacity: 0 }, SPRING.attach, false),

    resetAfterLeave() {
      move++;
      rest();
    },

    /** Whatever is still under way ends without effect. */
    stop() {
      move++;
      cancelTimers();
    },
  };
}
