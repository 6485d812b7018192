import { watchReduceMotion } from "@/platform/device/reduce-motion";
import { deviceStore } from "@/utils/stores";

const useSetting = deviceStore<{ isReduced: boolean }>()(() => ({ isReduced: false }));
watchReduceMotion((isReduced) => useSetting.setState({ isReduced }));

/** The system's reduce-motion setting, also when it changes while the app runs. */
export const useReducedMotion = (): boolean => useSetting((setting) => setting.isReduced);
