/*
 * Checks how the JSON of a product or service search becomes a message part, and how prices,
 * discounts and the top pick are worked out from its results. The tables share the fixtures below
 * and spread them into new objects, so no case changes another's data.
 */
import type { ProductResult } from "@/api/result-schemas";

import { formatGravityPrice, gravityDiscount, gravityTopPickIndex, readGravityResult } from "./gravity-results";

const product: ProductResult = {
  name: "Lamp",
  brand: null,
  merchant: "Shop",
  description: "Bright",
  currency: "EUR",
  price: 80,
  regular_price: 100,
  on_sale: true,
  image_url: "https://x/lamp.png",
  click_url: "https://x/lamp",
};
const service = { name: "Fix", category: "Repair", description: "Fast", click_url: "https://x/fix" };
const success = { isSuccess: true, usageInstructions: "" };

// Rows without `found` expect undefined. The extra key must be dropped from the output, and a
// single http link rejects the whole list, including the valid product beside it.
test.each([
  {
    name: "products",
    tool: "product_search_tool",
    result: { ...success, products: [{ ...product, extra: 1 }] },
    found: { type: "products", id: "t", products: [product] },
  },
  {
    name: "services",
    tool: "service_search_tool",
    result: { ...success, options: [service] },
    found: { type: "services", id: "t", options: [service] },
  },
  { name: "no products of a service search", tool: "service_search_tool", result: { ...success, products: [product] } },
  { name: "nothing of an empty list", tool: "product_search_tool", result: { ...success, products: [] } },
  {
    name: "nothing where one link is not safe",
    tool: "product_search_tool",
    result: { ...success, products: [product, { ...product, click_url: "http://x/lamp" }] },
  },
])("reads $name", ({ tool, result, found }) => {
  expect(readGravityResult(tool, JSON.stringify(result), "t")).toEqual(found);
});

// 99.5 of 100 leaves 0.5 %, which rounds to 1, while 99.6 leaves 0.4 %, which rounds to 0 and
// becomes null.
test.each([
  { price: 80, regular_price: 100, discount: 20 },
  { price: 99.5, regular_price: 100, discount: 1 },
  { price: 99.6, regular_price: 100, discount: null },
  { price: 100, regular_price: 100, discount: null },
  { price: 80, regular_price: null, discount: null },
  { price: 80, regular_price: 100, on_sale: false, discount: null },
])("$price instead of $regular_price is $discount % off", ({ discount, ...offer }) => {
  expect(gravityDiscount({ ...product, ...offer })).toBe(discount);
});

test("a price is written as its language does, and with any code", () => {
  expect(formatGravityPrice(1234.5, "EUR", "de")).toBe("1.234,50\u00a0€");
  // "DOLLAR" isn't three letters long, so the number format throws and the fallback writes the
  // code before two decimals.
  expect(formatGravityPrice(12.5, "DOLLAR", "en")).toBe("DOLLAR 12.50");
});

test.each([
  { text: "", pick: -1 },
  { text: "Take [this](https://x/b), not [that](https://x/a).", pick: 1 },
  { text: "Take [this](https://x/a).", pick: 0 },
])("the top pick is the one linked first: $text", ({ text, pick }) => {
  // The first and third result share a link, so a pick of 0 also shows that the earlier duplicate
  // wins.
  const results = ["a", "b", "a"].map((name) => ({ ...service, click_url: `https://x/${name}` }));
  expect(gravityTopPickIndex(results, text)).toBe(pick);
});
