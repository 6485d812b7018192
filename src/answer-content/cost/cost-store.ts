import { create } from "zustand";

import type { TurnUsage } from "@/api/records";
import { resetOnSignOut } from "@/utils/persisted";

/** What the cost sheet shows: the cost of the answer that was asked for it last. */
export const useCostStore = create<{ usage?: TurnUsage }>()(() => ({ usage: undefined }));

resetOnSignOut(() => useCostStore.setState(useCostStore.getInitialState()));
