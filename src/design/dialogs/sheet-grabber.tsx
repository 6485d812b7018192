import { View } from "react-native";

/** Shows that a sheet can be pulled. */
export function SheetGrabber() {
  return (
    <View className="items-center pt-3 pb-2">
      <View className="h-1 w-8 rounded-full bg-muted-foreground/40" />
    </View>
  );
}
