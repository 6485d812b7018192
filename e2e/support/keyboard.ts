import type { Page } from "playwright-core";

/** Since the browser has no keyboard on screen, this sends the app what a phone tells about the movement of its own. */
export const moveKeyboard = (page: Page, from: number, to: number): Promise<void> =>
  page.evaluate(
    async ([from, to]) => {
      type Listener = (event: { nativeEvent: { height: number; progress: number } }) => void;
      type Handler = { workletEventHandler?: { listeners?: Record<string, Listener> } };
      type Hook = { memoizedState?: { current?: Handler }; next?: Hook };
      type Fiber = { child?: Fiber; sibling?: Fiber; memoizedState?: Hook };
      const root = document.querySelector("#root") as unknown as Record<string, { stateNode: { current: Fiber } }>;
      const { stateNode } = root[Object.keys(root).find((key) => key.startsWith("__reactContainer"))!]!;

      function send(name: string, height: number): void {
        const event = { nativeEvent: { height, progress: height / Math.max(from, to) } };
        const fibers = [stateNode.current];
        for (let fiber = fibers.pop(); fiber; fiber = fibers.pop()) {
          for (const next of [fiber.sibling, fiber.child]) if (next) fibers.push(next);
          for (let hook = fiber.memoizedState; hook; hook = hook.next)
            hook.memoizedState?.current?.workletEventHandler?.listeners?.[name]?.(event);
        }
      }

      send("onKeyboardMoveStart", to);
      const start = performance.now();
      for (let passed = 0; passed < 1;) {
        await new Promise(requestAnimationFrame);
        passed = Math.min(1, (performance.now() - start) / 250);
        send("onKeyboardMove", from + (to - from) * passed);
      }
      send("onKeyboardMoveEnd", to);
    },
    [from, to] as const,
  );
