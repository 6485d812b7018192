import { act, render, screen } from "@testing-library/react-native";
import { State } from "react-native-gesture-handler";
import { fireGestureHandler, getByGestureTestId } from "react-native-gesture-handler/jest-utils";
import { Text } from "react-native";

import { useDrawer } from "@/design/panels/drawer-state";

import { DrawerLayout } from "./drawer-layout";

function App() {
  const { isOpen, isSettling, openDrawer, closeDrawer, settle, setDragging } = useDrawer();
  return (
    <DrawerLayout
      open={isOpen}
      isSettling={isSettling}
      onOpen={openDrawer}
      onClose={closeDrawer}
      onSettle={settle}
      onDragChange={setDragging}
      drawerContent={<Text>Chats</Text>}
    >
      <Text>App</Text>
    </DrawerLayout>
  );
}

const state = () => {
  const { isOpen, isSettling, isDragging } = useDrawer.getState();
  return { isOpen, isSettling, isDragging };
};
const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));

beforeEach(() => {
  jest.useFakeTimers();
  useDrawer.setState({ isOpen: false });
});

test.each([
  { name: "a flick", end: State.END, isOpen: true },
  { name: "a drag that the system takes away", end: State.CANCELLED, isOpen: false },
])("after $name the drawer comes to rest", ({ end, isOpen }) => {
  render(<App />);
  act(() =>
    fireGestureHandler(getByGestureTestId("drawer"), [
      { state: State.BEGAN },
      { state: State.ACTIVE, translationX: 20, velocityX: 900 },
      { translationX: 90, velocityX: 900 },
      { state: end, translationX: 90, velocityX: 900 },
    ]),
  );
  pass(2000);
  expect(state()).toEqual({ isOpen, isSettling: false, isDragging: false });
  expect(screen.queryByRole("button", { name: "Close drawer" }) !== null).toBe(isOpen);
});

test("a drawer that is opened and closed at once comes to rest", () => {
  render(<App />);
  act(() => {
    useDrawer.getState().openDrawer();
    useDrawer.getState().closeDrawer();
  });
  pass(100);
  expect(state()).toEqual({ isOpen: false, isSettling: false, isDragging: false });
});
