/*
 * Creates small stores and checks what they write, what they accept from a stored record and what
 * a sign-out leaves of them. A store reads its record while it is created, so the tests of
 * restoring put a text into `preferences` first. The sign-out tests go through
 * `resetAccountStores`, which sets the stores back in memory before it wipes their storage.
 */
import * as v from "valibot";

import { accountStore, deviceStore, resetAccountStores, resetOnSignOut } from "./stores";
import { accountStorage, preferences, unsentStorage } from "./storage";

type Shelf = {
  folder: string | null;
  width: number;
  isOpen: boolean;
};

/**
 * `isOpen: false` under `kept` means that the field isn't stored, not that its value is false.
 */
const createShelf = (makeStore: typeof accountStore | typeof deviceStore) =>
  makeStore<Shelf>()(() => ({ folder: null, width: 1, isOpen: false }), {
    name: "shelf",
    kept: { folder: v.nullable(v.string()), width: v.number(), isOpen: false },
  });

/**
 * The form in which `persist` writes a record. Version 1 is the one `persisted` sets.
 */
const record = (state: object, version = 1) => JSON.stringify({ state, version });

test("only the fields to keep are written, with the first change and without a delay", () => {
  const shelf = createShelf(deviceStore);
  expect(preferences.getString("shelf")).toBeUndefined();
  shelf.setState({ isOpen: true, width: 2 });
  expect(preferences.getString("shelf")).toBe(record({ folder: null, width: 2 }));
});

// The type checker does the work here: the directive becomes an error itself as soon as the call
// below it compiles.
test("the compiler rejects a store that doesn't say for each field whether it is kept", () => {
  // @ts-expect-error: "width" and "isOpen" are missing in `kept`.
  deviceStore<Shelf>()(() => ({ folder: null, width: 1, isOpen: false }), { name: "s", kept: { folder: false } });
});

// Fields are judged one by one: the folder 7 fails its schema and stays null, while the width 3
// beside it is taken. A record of version 2 is dropped whole, as there is no `migrate`.
test.each([
  { name: "all fields", stored: record({ folder: "a", width: 3 }), state: { folder: "a", width: 3 } },
  { name: "a part of the fields", stored: record({ folder: "a" }), state: { folder: "a", width: 1 } },
  { name: "another version", stored: record({ folder: "a" }, 2), state: { folder: null, width: 1 } },
  { name: "an odd field", stored: record({ folder: 7, width: 3 }), state: { folder: null, width: 3 } },
  { name: "no state", stored: '{"state":null,"version":1}', state: { folder: null, width: 1 } },
  { name: "nothing at all", stored: "null", state: { folder: null, width: 1 } },
  { name: "a broken record", stored: '{"state":{"fol', state: { folder: null, width: 1 } },
])("a store starts with what is valid of a stored record: $name", ({ stored, state }) => {
  // zustand prints an error for a record of another version that it can't migrate.
  jest.spyOn(console, "error").mockImplementation(() => {});
  preferences.set("shelf", stored);
  expect(createShelf(deviceStore).getState()).toEqual({ ...state, isOpen: false });
});

test("on a full device the state still changes", () => {
  const warned = jest.spyOn(console, "warn").mockImplementation(() => {});
  const shelf = createShelf(deviceStore);
  jest.spyOn(preferences, "set").mockImplementationOnce(() => {
    throw new Error("QuotaExceededError");
  });
  // `persist` changes the state before it writes, and `tryToStore` turns the failed write into a
  // warning.
  shelf.setState({ width: 2 });
  expect(shelf.getState().width).toBe(2);
  expect(warned).toHaveBeenCalledTimes(1);
});

test("a sign-out resets the account's stores and leaves the device's", () => {
  const account = createShelf(accountStore);
  const device = createShelf(deviceStore);
  account.setState({ folder: "a", width: 2, isOpen: true });
  device.setState({ folder: "d", width: 2 });
  preferences.set("app-language", "de");
  // Added after the account's store was created, so it runs after that store's own reset and finds
  // the folder already null.
  const reset = jest.fn(() => expect(account.getState().folder).toBeNull());
  resetOnSignOut(reset);
  // Adding the same function again has no effect, because the resets are held in a Set.
  resetOnSignOut(reset);

  resetAccountStores();

  expect(account.getState()).toEqual({ folder: null, width: 1, isOpen: false });
  expect(reset).toHaveBeenCalledTimes(1);
  // Resetting a store writes its initial values as a record, so the storage is empty only because
  // the wipe follows the resets.
  expect(accountStorage.getAllKeys()).toEqual([]);
  // `compactStorage` empties `preferences` and writes it again at this sign-out, and both entries
  // have to survive that.
  expect(preferences.getAllKeys().sort()).toEqual(["app-language", "shelf"]);
  expect(device.getState().folder).toBe("d");
});

test("unsent data stays when a session expires, and goes at a sign-out", () => {
  const letter = accountStore<{ text: string }>()(() => ({ text: "" }), {
    name: "letter",
    isUnsent: true,
    kept: { text: v.string() },
  });
  letter.setState({ text: "Dear" });
  // Returns before the resets of unsent stores run, so both the memory and the stored record keep
  // the text.
  resetAccountStores({ keepsUnsent: true });
  expect(letter.getState().text).toBe("Dear");
  expect(unsentStorage.getString("letter")).toContain("Dear");
  resetAccountStores();
  expect(letter.getState().text).toBe("");
  expect(unsentStorage.getAllKeys()).toEqual([]);
});
