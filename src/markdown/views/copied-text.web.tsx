import type { ReactNode } from "react";
import { Text } from "react-native";

import { LEFT_TO_RIGHT } from "../code/left-to-right";

/** An invisible text over a drawing, which is copied in its place when it is selected. */
export const CopiedText = ({ children }: { children: string }): ReactNode => (
  <Text {...LEFT_TO_RIGHT} className="absolute inset-0 overflow-hidden opacity-0">
    {children}
  </Text>
);
