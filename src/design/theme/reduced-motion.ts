import { create } from "zustand";

import { watchReduceMotion } from "@/platform/reduce-motion";

const useSetting = create(() => ({ isReduced: false }));
watchReduceMotion((isReduced) => useSetting.setState({ isReduced }));

/** The system's reduce-motion setting, also when it changes while the app runs. */
export const useReducedMotion = (): boolean => useSetting((setting) => setting.isReduced);
