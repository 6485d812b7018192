import { CameraView } from "expo-camera";
import { useImperativeHandle, useRef, useState, type Ref } from "react";
import { StyleSheet, View } from "react-native";

export type CameraHandle = {
  /** Gives the new photo's local file, or nothing when none could be taken. */
  takePicture: () => Promise<string | undefined>;
};

type CameraPreviewProps = {
  ref: Ref<CameraHandle>;
  facing: "back" | "front";
  flash: "off" | "on";
  /** Of the JPEG, from 0 to 1. */
  quality: number;
};

/** What the camera sees, filling its parent. */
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
          // Browsers take it from here, phones from `mirror`.
          isImageMirror: isFront,
        });
        return picture?.uri || undefined;
      } catch {
        // The camera stays open for another try.
        return undefined;
      }
    },
  }));

  return (
    // A browser mirrors every camera that doesn't say where it looks.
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
