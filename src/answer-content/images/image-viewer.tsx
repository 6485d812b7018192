/*
 * Shows the pictures of a message over the whole window, with paging, zoom and a bar of actions.
 * ImageViewer handles presence: it fades the layer in and out, and mounts new content for each
 * opening. ViewerContent holds what the pager, the zoomable pages and the bar share: the index in
 * view, whether a picture is zoomed, whether the bar is shown, and how far a picture has been
 * dragged away.
 */
import { useState } from "react";
import { StyleSheet, useWindowDimensions } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue } from "react-native-reanimated";

import { usePresence } from "@/design/dialogs/presence";
import { SystemBars } from "@/design/theme/system-bars";
import { useText } from "@/i18n";
import { useCloseOnBack } from "@/platform/interaction/close-on-back";
import { ModalLayer } from "@/platform/interaction/modal-layer";

import { Pager } from "../pager";
import type { ChatImage } from "./chat-image";
import { ViewerBar } from "./viewer-bar";
import { ZoomableImage } from "./zoomable-image";

export type ImageViewerProps = {
  images: readonly ChatImage[];
  /** The picture at which it opens; none while it is closed. */
  index: number | undefined;
  /**
   * Has to set `index` to undefined in the owner; the viewer does not close by itself.
   */
  onClose: () => void;
};

const FADE_MS = 200;

/** Shows the pictures of one message, each as large as the window. */
export function ImageViewer(props: ImageViewerProps) {
  const t = useText();
  // While the viewer fades out, props.index is already undefined, so the content below is drawn
  // from `shown` instead of from the props.
  const { shown, isPresent, isLeaving, openCount, progress } = usePresence(
    props,
    props.index !== undefined,
    FADE_MS,
    FADE_MS,
  );
  const fade = useAnimatedStyle(() => ({ opacity: progress.get() }));
  // Must come after all hooks, since the component stays mounted while the viewer is closed.
  if (!isPresent) return null;
  return (
    <ModalLayer label={t("chat.imageViewer.image")} isLeaving={isLeaving} onClose={shown.onClose}>
      <Animated.View style={[StyleSheet.absoluteFill, fade]}>
        <ViewerContent key={openCount} images={shown.images} initialIndex={shown.index ?? 0} onClose={shown.onClose} />
      </Animated.View>
    </ModalLayer>
  );
}

type ViewerContentProps = { images: readonly ChatImage[]; initialIndex: number; onClose: () => void };

/**
 * Rendered with a new key for each opening, which resets the index, the zoom, the bar and the drag
 * together.
 */
export function ViewerContent({ images, initialIndex, onClose }: ViewerContentProps) {
  const { width, height } = useWindowDimensions();
  useCloseOnBack(onClose);
  // useState reads initialIndex on the first render alone; a later change of the prop would not
  // move the pager.
  const [index, setIndex] = useState(initialIndex);
  // Set by the page and read by the pager, which is locked while a picture is zoomed.
  const [isZoomed, setZoomed] = useState(false);
  const [isBarShown, setBarShown] = useState(true);
  // A shared value, so that a drag can change the backdrop and the bar without a React render. It
  // is 0 at rest.
  const dismiss = useSharedValue(0);
  // The black gets thinner as the picture is dragged: 0.5 gives an opacity of 0.6, and 1 gives
  // 0.2, so some of it remains.
  const backdrop = useAnimatedStyle(() => ({ opacity: 1 - 0.8 * dismiss.get() }));
  return (
    <>
      <SystemBars background="dark" />
      <Animated.View style={[StyleSheet.absoluteFill, backdrop]} className="bg-black" />
      <Pager
        items={images}
        keyOf={(image) => image.id}
        index={index}
        onIndexChange={setIndex}
        pageWidth={width}
        isLocked={isZoomed}
        renderPage={(image) => (
          <ZoomableImage
            image={image}
            width={width}
            height={height}
            dismiss={dismiss}
            onClose={onClose}
            onToggleChrome={() => setBarShown((isShown) => !isShown)}
            onZoomChange={setZoomed}
          />
        )}
      />
      <ViewerBar
        image={images[index]!}
        index={index}
        count={images.length}
        isShown={isBarShown}
        onReveal={() => setBarShown(true)}
        dismiss={dismiss}
        onClose={onClose}
      />
    </>
  );
}
