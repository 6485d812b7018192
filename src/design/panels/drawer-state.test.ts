/*
 * Drives the drawer's store directly, without rendering, through opening, settling, closing and
 * the choice of a folder. The haptics are mocked, so their calls count the real moves.
 */
import { hapticSelect } from "@/utils/haptics";
import { resetAccountStores } from "@/utils/stores";

import { isDrawerIdle, useDrawer } from "./drawer-state";

jest.mock("@/utils/haptics", () => ({ hapticSelect: jest.fn() }));

/**
 * Called anew for each step, so that every check reads the current state and no old snapshot.
 */
const drawer = useDrawer.getState;

test("the drawer is busy from the tap until it has come to rest", () => {
  drawer().openDrawer();
  // Already open, so this neither moves the drawer nor adds a third haptic.
  drawer().openDrawer();
  drawer().settle();
  expect(isDrawerIdle(drawer())).toBe(false);
  drawer().closeDrawer();
  expect(isDrawerIdle(drawer())).toBe(false);
  drawer().settle();
  expect(isDrawerIdle(drawer())).toBe(true);
  expect(hapticSelect).toHaveBeenCalledTimes(2);
});

test("one folder is open at a time, and none after a sign-out", () => {
  drawer().toggleFolder("a");
  drawer().toggleFolder("b");
  // Leaves "b" open, as only the open folder's own id closes it.
  drawer().closeFolder("a");
  expect(drawer().openFolderId).toBe("b");
  drawer().toggleFolder("b");
  expect(drawer().openFolderId).toBeNull();
  drawer().toggleFolder("a");
  resetAccountStores();
  expect(drawer().openFolderId).toBeNull();
});
