import { z } from "zod";

const link = z.url().startsWith("https://");

const productSchema = z.object({
  name: z.string(),
  brand: z.string().nullable(),
  merchant: z.string(),
  description: z.string(),
  currency: z.string(),
  price: z.number(),
  regular_price: z.number().nullable(),
  on_sale: z.boolean(),
  image_url: z.string(),
  click_url: link,
});

const serviceSchema = z.object({ name: z.string(), category: z.string(), description: z.string(), click_url: link });

export type ProductResult = z.infer<typeof productSchema>;
export type ServiceResult = z.infer<typeof serviceSchema>;

const success = { isSuccess: z.literal(true), usageInstructions: z.string() };

/** What the product search gives an answer. */
export const productSearchResultSchema = z.object({ ...success, products: z.array(productSchema) });
/** What the service search gives an answer. */
export const serviceSearchResultSchema = z.object({ ...success, options: z.array(serviceSchema) });
