export const GAP = 12;

const PRODUCT_WIDTH = 164;
const LEAST_SERVICE_WIDTH = 200;

/** Services share the visible width, products have a fixed one. Before the first layout, the visible width is 0. */
export function cardWidthIn(viewportWidth: number, kind: "products" | "services", count: number): number {
  if (kind === "products") return PRODUCT_WIDTH;
  return Math.max(LEAST_SERVICE_WIDTH, (viewportWidth - GAP * (count - 1)) / count);
}

/** How far it is scrolled, how much of it is visible, and how wide all cards are together. */
export type Carousel = { offset: number; viewportWidth: number; contentWidth: number };

const within = ({ viewportWidth, contentWidth }: Carousel, offset: number) =>
  Math.max(0, Math.min(offset, contentWidth - viewportWidth));

const PAGE = 0.8;

/** The offset after one press of an arrow. */
export const pageFrom = (carousel: Carousel, direction: -1 | 1): number =>
  within(carousel, carousel.offset + direction * PAGE * carousel.viewportWidth);

/** The offset at which a whole card is visible; undefined if it is already. */
export function offsetToSee(carousel: Carousel, index: number, cardWidth: number): number | undefined {
  const { offset, viewportWidth } = carousel;
  const left = index * (cardWidth + GAP);
  return left >= offset && left + cardWidth <= offset + viewportWidth ? undefined : within(carousel, left);
}

/** Ignores a single point, which may be left over by rounding. */
export const hasMoreBefore = ({ offset }: Carousel): boolean => offset > 1;
export const hasMoreAfter = ({ offset, viewportWidth, contentWidth }: Carousel): boolean =>
  viewportWidth > 0 && offset + viewportWidth < contentWidth - 1;
