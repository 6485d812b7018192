export const GAP = 12;

const PRODUCT_WIDTH = 164;
const LEAST_SERVICE_WIDTH = 200;

/** Services share the room that there is, products are all alike. Nothing is known of the room before it is laid out. */
export function cardWidthIn(room: number, kind: "products" | "services", count: number): number {
  if (kind === "products") return PRODUCT_WIDTH;
  return Math.max(LEAST_SERVICE_WIDTH, (room - GAP * (count - 1)) / count);
}

/** What a carousel shows: so much of its content, from so far on. */
export type Carousel = { offset: number; room: number; content: number };

const within = ({ room, content }: Carousel, offset: number) => Math.max(0, Math.min(offset, content - room));

const PAGE = 0.8;

/** Where to scroll for a look at what stands before or behind. */
export const pageFrom = (carousel: Carousel, direction: -1 | 1): number =>
  within(carousel, carousel.offset + direction * PAGE * carousel.room);

/** Where to scroll so that all of a card can be seen; nowhere when it can. */
export function offsetToSee(carousel: Carousel, index: number, cardWidth: number): number | undefined {
  const { offset, room } = carousel;
  const left = index * (cardWidth + GAP);
  return left >= offset && left + cardWidth <= offset + room ? undefined : within(carousel, left);
}

/** Less than a point is no reason for an arrow. */
export const hasMoreBefore = ({ offset }: Carousel): boolean => offset > 1;
export const hasMoreBehind = ({ offset, room, content }: Carousel): boolean => room > 0 && offset + room < content - 1;
