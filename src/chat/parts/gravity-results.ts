import { safeParse } from "valibot";

import {
  productSearchResultSchema,
  serviceSearchResultSchema,
  type ProductResult,
  type ServiceResult,
} from "@/api/result-schemas";
import { numberFormat } from "@/i18n/formats";

import type { ProductsPart, ServicesPart } from "./message-part";
import { parseJson } from "./parse-json";

/** Reads the result of a product or service search. Returns undefined if it is incomplete, invalid or empty. */
export function readGravityResult(tool: string, content: string, id?: string): ProductsPart | ServicesPart | undefined {
  if (tool === "product_search_tool") {
    const { success, output } = safeParse(productSearchResultSchema, parseJson(content));
    return success && output.products.length > 0 ? { type: "products", id, products: output.products } : undefined;
  }
  if (tool === "service_search_tool") {
    const { success, output } = safeParse(serviceSearchResultSchema, parseJson(content));
    return success && output.options.length > 0 ? { type: "services", id, options: output.options } : undefined;
  }
  return undefined;
}

export function formatGravityPrice(amount: number, currency: string, locale: string): string {
  try {
    return numberFormat(locale, { style: "currency", currency }).format(amount);
  } catch {
    // The shop has sent an invalid currency code.
    return `${currency} ${amount.toFixed(2)}`;
  }
}

/** The discount in whole percent, or null if it is less than half a percent. */
export function gravityDiscount({ on_sale, price, regular_price }: ProductResult): number | null {
  if (!on_sale || regular_price === null || regular_price <= 0 || regular_price <= price) return null;
  return Math.round((1 - price / regular_price) * 100) || null;
}

/** The index of the result to which the answer's text links first, or -1. */
export function gravityTopPickIndex(results: readonly (ProductResult | ServiceResult)[], text: string): number {
  const places = results.map(({ click_url }) => text.indexOf(click_url));
  const first = Math.min(...places.filter((place) => place >= 0));
  return places.indexOf(first);
}
