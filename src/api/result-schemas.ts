/*
 * Describes the successful answers of the product search and the service search, for checking data
 * at run time and for deriving the result types.
 */
import * as v from "valibot";

import { parseUrl } from "@/utils/parse-url";

const link = v.pipe(
  v.string(),
  v.startsWith("https://"),
  v.check((address) => Boolean(parseUrl(address)?.hostname)),
);

/**
 * A nullable field may be null, but its key must be there.
 */
const product = v.object({
  name: v.string(),
  brand: v.nullable(v.string()),
  merchant: v.string(),
  description: v.string(),
  currency: v.string(),
  price: v.number(),
  regular_price: v.nullable(v.number()),
  on_sale: v.boolean(),
  image_url: v.string(),
  click_url: link,
});
const service = v.object({ name: v.string(), category: v.string(), description: v.string(), click_url: link });

export type ProductResult = v.InferOutput<typeof product>;
export type ServiceResult = v.InferOutput<typeof service>;

const found = { isSuccess: v.literal(true), usageInstructions: v.string() };

/** A result of the product search within an answer. */
export const productSearchResultSchema = v.object({ ...found, products: v.array(product) });
/** A result of the search for services within an answer. */
export const serviceSearchResultSchema = v.object({ ...found, options: v.array(service) });
