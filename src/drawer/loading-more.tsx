import { View } from "react-native";

import { Spinner } from "@/design/controls/spinner";

/** Below the last row while the next page loads. */
export const LoadingMore = () => (
  <View className="items-center py-4">
    <Spinner />
  </View>
);
