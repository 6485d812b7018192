import * as v from "valibot";

import { hapticSelect } from "@/utils/haptics";
import { accountStore } from "@/utils/stores";

export type DrawerState = {
  /** The drawer is open or opening. */
  isOpen: boolean;
  /** The animation with which it opens or closes is still running. */
  isSettling: boolean;
  isDragging: boolean;
  /** The one folder whose chats are shown. */
  openFolderId: string | null;
  openDrawer: () => void;
  closeDrawer: () => void;
  settle: () => void;
  setDragging: (isDragging: boolean) => void;
  toggleFolder: (id: string) => void;
  closeFolder: (id: string) => void;
};

export const useDrawer = accountStore<DrawerState>()(
  (set, get) => {
    const move = (isOpen: boolean) => () => {
      if (get().isOpen === isOpen) return;
      set({ isOpen, isSettling: true });
      hapticSelect();
    };
    return {
      isOpen: false,
      isSettling: false,
      isDragging: false,
      openFolderId: null,
      openDrawer: move(true),
      closeDrawer: move(false),
      settle: () => {
        if (get().isSettling) set({ isSettling: false });
      },
      setDragging: (isDragging) => {
        if (get().isDragging !== isDragging) set({ isDragging });
      },
      toggleFolder: (id) => set({ openFolderId: get().openFolderId === id ? null : id }),
      closeFolder: (id) => {
        if (get().openFolderId === id) set({ openFolderId: null });
      },
    };
  },
  {
    name: "drawer",
    kept: { openFolderId: v.nullable(v.string()), isOpen: false, isSettling: false, isDragging: false },
  },
);

/** Closed and at rest. Heavy views wait for this, so that they don't disturb the drawer's motion. */
export const isDrawerIdle = ({ isOpen, isSettling }: DrawerState): boolean => !isOpen && !isSettling;
