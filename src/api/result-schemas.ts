const REFUSED = Symbol("refused");

/** Gives a value reduced to what is known of it, or refuses it. */
type Schema<T> = (value: unknown) => T | typeof REFUSED;
type Read<S> = S extends Schema<infer T> ? T : never;

const only =
  <T>(isGood: (value: unknown) => value is T): Schema<T> =>
  (value) =>
    isGood(value) ? value : REFUSED;

const text = only((value) => typeof value === "string");
const number = only((value) => typeof value === "number");
const flag = only((value) => typeof value === "boolean");
const yes = only((value): value is true => value === true);

const link = only(
  (value): value is string => typeof value === "string" && /^https:\/\//.test(value) && isAddress(value),
);

function isAddress(value: string): boolean {
  try {
    return new URL(value).hostname !== "";
  } catch {
    return false;
  }
}

const nullable =
  <T>(schema: Schema<T>): Schema<T | null> =>
  (value) =>
    value === null ? null : schema(value);

const list =
  <T>(schema: Schema<T>): Schema<T[]> =>
  (value) => {
    if (!Array.isArray(value)) return REFUSED;
    const items = value.map(schema);
    return items.includes(REFUSED) ? REFUSED : (items as T[]);
  };

function record<Fields extends Record<string, Schema<unknown>>>(
  fields: Fields,
): Schema<{ [Name in keyof Fields]: Read<Fields[Name]> }> {
  return (value) => {
    if (typeof value !== "object" || value === null) return REFUSED;
    const given = new Map(Object.entries(value));
    const read = Object.entries(fields).map(([name, schema]) => [name, schema(given.get(name))] as const);
    if (read.some(([, field]) => field === REFUSED)) return REFUSED;
    return Object.fromEntries(read) as { [Name in keyof Fields]: Read<Fields[Name]> };
  };
}

const product = record({
  name: text,
  brand: nullable(text),
  merchant: text,
  description: text,
  currency: text,
  price: number,
  regular_price: nullable(number),
  on_sale: flag,
  image_url: text,
  click_url: link,
});
const service = record({ name: text, category: text, description: text, click_url: link });

export type ProductResult = Read<typeof product>;
export type ServiceResult = Read<typeof service>;

const checked =
  <T>(schema: Schema<T>) =>
  (value: unknown): T | undefined => {
    const read = schema(value);
    return read === REFUSED ? undefined : read;
  };

/** What the product search gives an answer; nothing when any of it is not as described. */
export const productSearchResultSchema = checked(
  record({ isSuccess: yes, usageInstructions: text, products: list(product) }),
);
/** What the service search gives an answer. */
export const serviceSearchResultSchema = checked(
  record({ isSuccess: yes, usageInstructions: text, options: list(service) }),
);
