import { fetchModels, readModels } from "./models";

const entry = (fields: object) => ({ id: "luna", name: "Luna", ...fields });

test("repeated and invalid models are left out, and the most important comes first", () => {
  const textLLMs = [
    entry({ id: "minus", importance: -1 }),
    entry({ id: "a" }),
    entry({ id: "b", importance: "9" }),
    entry({ id: "top", importance: 5 }),
    entry({ id: "a", importance: 99 }),
    entry({ id: 7 }),
    entry({ id: "nameless", name: "" }),
    null,
    "luna",
  ];
  expect(readModels({ textLLMs }).map(({ id }) => id)).toEqual(["top", "a", "b", "minus"]);
});

test.each([
  {
    fields: { tokenBurn: 2, filters: ["fast", 1], new: true },
    model: { tokenBurn: 2, filters: ["fast"], isNew: true },
  },
  {
    fields: { tokenBurn: 4, filters: "fast", new: "true" },
    model: { tokenBurn: undefined, filters: undefined, isNew: false },
  },
  { fields: { tokenBurn: "2", icon: "", paid: 1 }, model: { tokenBurn: undefined, icon: undefined, paid: false } },
])("reads $fields", ({ fields, model }) => expect(readModels({ textLLMs: [entry(fields)] })[0]).toMatchObject(model));

test.each([null, {}, { textLLMs: {} }, []])("%j has no models", (catalogue) =>
  expect(readModels(catalogue as null)).toEqual([]),
);

test("the catalogue is never read from the phone's HTTP cache", async () => {
  const fetched = jest
    .spyOn(globalThis, "fetch")
    .mockImplementation(async () => Response.json({ textLLMs: [entry({})] }));
  expect(await fetchModels()).toHaveLength(1);
  expect(new Headers(fetched.mock.calls[0]?.[1]?.headers).get("Cache-Control")).toBe("no-cache");
  fetched.mockRestore();
});
