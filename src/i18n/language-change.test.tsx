/*
 * Renders one screen and changes the language under it, to prove that no text keeps its old
 * wording. The screen combines three ways in which a text could go stale: a memoized component, a
 * memoized value and a text with tags. A marked copy of the English catalogue takes the place of
 * the Dutch one, so the expected texts need no translation.
 */
import { act, render, screen } from "@testing-library/react-native";
import { memo, useMemo } from "react";
import { Text } from "react-native";

import { i18n, RichText, t, useLocalized, useText } from ".";
import { en } from "./en";
import { resources } from "./languages";

/** The English texts between "¡" and "!", to stand for another language. */
function marked<Branch extends object>(branch: Branch): Branch {
  return Object.fromEntries(
    Object.entries(branch).map(([name, text]) => [name, typeof text === "string" ? `¡${text}!` : marked(text)]),
  ) as Branch;
}

/**
 * It has no props, so `memo` skips it when its parent renders. Only its own subscription through
 * `useText` can refresh it.
 */
const Unchanged = memo(function Unchanged() {
  const t = useText();
  return <Text aria-label={t("common.close")}>{t("common.cancel")}</Text>;
});

/**
 * Uses the global `t`, which subscribes to nothing.
 */
const daysLeft = (count: number) => t("usage.duration.days", { count });

function Screen() {
  // Gives another function object for each language. With `daysLeft` itself as the dependency, the
  // memo below would keep "2 days".
  const daysLeftHere = useLocalized(daysLeft);
  // The React Compiler memoizes values like this.
  const days = useMemo(() => daysLeftHere(2), [daysLeftHere]);
  return (
    <>
      <Unchanged />
      <Text>{days}</Text>
      <Text testID="sent">
        <RichText
          text="auth.verifyEmail.sent"
          values={{ email: "ada@zephal.test" }}
          tags={{ email: <Text testID="address" /> }}
        />
      </Text>
    </>
  );
}

test("a change of language changes every text on screen at once", () => {
  // `nl` is a getter without a setter, so a plain assignment would throw. Defining a value
  // replaces the getter.
  Object.defineProperty(resources, "nl", { value: marked(en) });
  render(<Screen />);
  expect(screen.getByTestId("address")).toHaveTextContent("ada@zephal.test");
  expect(screen.getByTestId("sent")).toHaveTextContent("We sent a verification link to ada@zephal.test");

  act(() => i18n.changeLanguage("nl"));

  expect(screen.getByLabelText("¡Close!")).toHaveTextContent("¡Cancel!");
  expect(screen.getByText("¡2 days!")).toBeTruthy();
  expect(screen.getByTestId("sent")).toHaveTextContent("¡We sent a verification link to ada@zephal.test!");
});
