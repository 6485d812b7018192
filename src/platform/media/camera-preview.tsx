import { CameraView } from "expo-camera";
import { useImperativeHandle, useRef, useState, type Ref } from "react";
import { StyleSheet, View } from "react-native";

export type CameraHandle = {
  /** Resolves to the photo's local file, or to undefined when none could be taken. */
  takePicture: () => Promise<string | undefined>;
};

type CameraPreviewProps = {
  ref: Ref<CameraHandle>;
  facing: "back" | "front";
  flash: "off" | "on";
  /** The JPEG's quality, from 0 to 1. */
  quality: number;
};

/** The camera's live image, as large as its parent. */
export function CameraPreview({ ref, facing, flash, quality }: CameraPreviewProps) {
  const camera = useRef<CameraView>(null);
  const [isReady, setReady] = useState(false);
  const isFront = facing === "front";

  useImperativeHandle(ref, () => ({
    async takePicture() {
      if (!isReady) return undefined;
      try {
        const picture = await camera.current?.takePictureAsync({
          quality,
          shutterSound: false,
          imageType: "jpg",
          // For browsers. Phones use the view's `mirror`.
          isImageMirror: isFront,
        });
        return picture?.uri || undefined;
      } catch {
        // The caller shows the failure, and the user can try again.
        return undefined;
      }
    },
  }));

  return (
    // In a browser `CameraView` mirrors the back camera too if the device doesn't name it as such.
    <View className={`absolute inset-0 ${isFront ? "" : "web:[&_video]:transform-none!"}`}>
      <CameraView
        ref={camera}
        style={StyleSheet.absoluteFill}
        facing={facing}
        flash={flash}
        mirror={isFront}
        animateShutter={false}
        onCameraReady={() => setReady(true)}
      />
    </View>
  );
}
