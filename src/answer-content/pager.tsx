import { useLayoutEffect, useRef, type ReactElement } from "react";
import { FlatList } from "react-native";

import { whenScrollSettles } from "@/platform/scroll-settled";

export type PagerProps<Item> = {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  index: number;
  /** A swipe has come to rest at another page. */
  onIndexChange: (index: number) => void;
  pageWidth: number;
  /** A page has the fingers to itself. */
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
  // It stays at its page, also when the pages before it change, or their width.
  useLayoutEffect(() => {
    const show = () => pager.current?.scrollToOffset({ offset: index * pageWidth, animated: false });
    // Before the page that lies there now can be seen.
    show();
    // Android scrolls before it lays out wider pages, and gets no further than the old ones reached.
    const frame = requestAnimationFrame(show);
    return () => cancelAnimationFrame(frame);
  }, [index, pageWidth]);
  return (
    <FlatList
      ref={pager}
      horizontal
      pagingEnabled
      data={items}
      keyExtractor={keyOf}
      renderItem={({ item }) => renderPage(item)}
      getItemLayout={(_items, place) => ({ length: pageWidth, offset: pageWidth * place, index: place })}
      initialScrollIndex={index}
      initialNumToRender={1}
      windowSize={3}
      scrollEnabled={items.length > 1 && !isLocked}
      showsHorizontalScrollIndicator={false}
      {...whenScrollSettles(({ nativeEvent }) => {
        const next = Math.round(nativeEvent.contentOffset.x / pageWidth);
        if (next !== index) onIndexChange(next);
      })}
    />
  );
}
