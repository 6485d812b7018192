/*
 * Checks which answers of the product search the schema accepts, and what parsing leaves of them.
 * Each case changes one thing in an otherwise valid answer.
 */
import { is, parse } from "valibot";

import { productSearchResultSchema } from "./result-schemas";

const product = {
  name: "Lamp",
  brand: null,
  merchant: "Shop",
  description: "",
  currency: "EUR",
  price: 5,
  regular_price: null,
  on_sale: false,
  image_url: "",
  click_url: "https://shop.test/lamp",
};
/**
 * `fields` come after the defaults, so they win: `{ brand: undefined }` replaces the null brand,
 * which the schema accepts, with undefined, which it refuses.
 */
const result = (fields: object, success: unknown = true) => ({
  isSuccess: success,
  usageInstructions: "",
  products: [{ ...product, ...fields }],
});

test.each([
  { name: "all fields", value: result({}), accepted: true },
  { name: "a failed search", value: result({}, false), accepted: false },
  { name: "a missing brand", value: result({ brand: undefined }), accepted: false },
  { name: "an insecure link", value: result({ click_url: "http://shop.test" }), accepted: false },
  { name: "a link that runs code", value: result({ click_url: "javascript:alert(1)" }), accepted: false },
  { name: "no address", value: result({ click_url: "https://" }), accepted: false },
])("$name: $accepted", ({ value, accepted }) => expect(is(productSearchResultSchema, value)).toBe(accepted));

// `parse` builds a new object from the known keys, so `rank` is gone and the rest is equal to
// `product`.
test("unknown fields are dropped", () =>
  expect(parse(productSearchResultSchema, result({ rank: 1 })).products).toEqual([product]));
