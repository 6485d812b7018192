import { router, usePathname, type Href } from "expo-router";
import type { ReactNode } from "react";

import { useDrawer } from "@/design/panels/drawer-state";
import { DrawerContent } from "@/drawer/drawer-content";
import { DrawerLayout } from "@/drawer/drawer-layout";
import { useDrawerPrefetch } from "@/drawer/prefetch";

/** Closes the drawer after the new screen is drawn. Otherwise the old one would show for a moment. */
function replaceScreen(address: Href): void {
  router.replace(address);
  requestAnimationFrame(() => requestAnimationFrame(useDrawer.getState().closeDrawer));
}

function pushScreen(address: Href): void {
  useDrawer.getState().closeDrawer();
  router.navigate(address);
}

/** The drawer, with the signed-in screens on top of it. */
export function RootDrawer({ children }: { children: ReactNode }) {
  const { isOpen, isSettling, openDrawer, closeDrawer, settle, setDragging } = useDrawer();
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
      drawerContent={<DrawerContent onNavigate={replaceScreen} onOpenModal={pushScreen} />}
    >
      {children}
    </DrawerLayout>
  );
}
