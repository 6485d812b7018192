import { router, usePathname, type Href } from "expo-router";
import type { ReactNode } from "react";

import { useDrawer } from "@/design/panels/drawer-state";
import { DrawerContent } from "@/drawer/drawer-content";
import { DrawerLayout } from "@/drawer/drawer-layout";
import { useDrawerPrefetch } from "@/drawer/prefetch";

/** Closes the drawer only when the new screen stands, so that it opens the view on that one. */
function replaceScreen(address: Href): void {
  router.replace(address);
  requestAnimationFrame(() => requestAnimationFrame(useDrawer.getState().closeDrawer));
}

function showAbove(address: Href): void {
  useDrawer.getState().closeDrawer();
  router.navigate(address);
}

/** Puts the drawer beneath the signed-in screens. */
export function RootDrawer({ children }: { children: ReactNode }) {
  const isOpen = useDrawer((drawer) => drawer.isOpen);
  const isSettling = useDrawer((drawer) => drawer.isSettling);
  const { openDrawer, closeDrawer, settle, setDragging } = useDrawer.getState();
  const isHome = usePathname() === "/";
  useDrawerPrefetch();
  return (
    <DrawerLayout
      open={isOpen}
      isSettling={isSettling}
      onOpen={openDrawer}
      onClose={closeDrawer}
      onSettle={settle}
      onDragChange={setDragging}
      swipeAnywhere={isHome}
      drawerContent={<DrawerContent onNavigate={replaceScreen} onOpenModal={showAbove} />}
    >
      {children}
    </DrawerLayout>
  );
}
