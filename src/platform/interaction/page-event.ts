/** The event of a scroll view that tells to which page it was swiped. */
export const PAGE_EVENT: "onMomentumScrollEnd" | "onScroll" = "onMomentumScrollEnd";
