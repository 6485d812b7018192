import { useLayoutEffect, useRef, type ReactElement, type ReactNode } from "react";
import { FlatList, View, type NativeScrollEvent, type NativeSyntheticEvent } from "react-native";

import { useInert } from "@/platform/interaction/inert";
import { PAGE_EVENT } from "@/platform/interaction/page-event";

export type PagerProps<Item> = {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  index: number;
  /** A swipe leads to another page. */
  onIndexChange: (index: number) => void;
  pageWidth: number;
  /** Turns swiping off, for a page that is zoomed. */
  isLocked?: boolean;
  renderPage: (item: Item) => ReactElement;
};

/** Pages side by side, each as wide as the pager. */
export function Pager<Item>({
  items,
  keyOf,
  index,
  onIndexChange,
  pageWidth,
  isLocked = false,
  renderPage,
}: PagerProps<Item>) {
  const pager = useRef<FlatList<Item>>(null);
  const swipedTo = useRef<number>(undefined);
  // Keeps the open page in view when the pages before it change, or their width.
  useLayoutEffect(() => {
    const isSwipe = swipedTo.current === index;
    swipedTo.current = undefined;
    // A swipe gets there by itself, and may still be on its way.
    if (isSwipe) return;
    const show = () => pager.current?.scrollToOffset({ offset: index * pageWidth, animated: false });
    // At once, before another page can be seen in its place.
    show();
    // Android scrolls before it lays out wider pages, and gets no further than the old ones reached.
    const frame = requestAnimationFrame(show);
    return () => cancelAnimationFrame(frame);
  }, [index, pageWidth]);
  function followSwipe({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    const next = Math.round(nativeEvent.contentOffset.x / pageWidth);
    if (next === index) return;
    swipedTo.current = next;
    onIndexChange(next);
  }
  return (
    <FlatList
      ref={pager}
      horizontal
      pagingEnabled
      data={items}
      keyExtractor={keyOf}
      extraData={index}
      renderItem={({ item, index: place }) => <Page isOpen={place === index}>{renderPage(item)}</Page>}
      getItemLayout={(_items, place) => ({ length: pageWidth, offset: pageWidth * place, index: place })}
      initialScrollIndex={index}
      initialNumToRender={1}
      windowSize={3}
      scrollEnabled={items.length > 1 && !isLocked}
      showsHorizontalScrollIndicator={false}
      scrollEventThrottle={16}
      {...{ [PAGE_EVENT]: followSwipe }}
    />
  );
}

/** The pages beside the open one are rendered, but hidden from screen readers and the keyboard. */
function Page({ isOpen, children }: { isOpen: boolean; children: ReactNode }) {
  return <View {...useInert(!isOpen)}>{children}</View>;
}
