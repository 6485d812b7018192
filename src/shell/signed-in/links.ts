import { useNavigationContainerRef } from "expo-router";
import { CommonActions } from "expo-router/react-navigation";
import { useEffect } from "react";

/**
 * The router keeps the last link for the next stack of screens, which is right for one that waits for its user to sign
 * in. After the sign-out it would open for the next user.
 */
export function useForgetLinks(): void {
  const navigation = useNavigationContainerRef();
  useEffect(
    () => () => {
      const root = navigation.getRootState()?.routes[0];
      if (root) navigation.dispatch({ ...CommonActions.replaceParams({}), source: root.key });
    },
    [navigation],
  );
}
