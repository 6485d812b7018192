import { create } from "zustand";

import type { SourceLink } from "@/chat/parts/message-part";
import { resetOnSignOut } from "@/utils/persisted";

/** What the sources sheet shows: the sources of the answer that was asked for them last. */
export const useSourcesStore = create<{ sources: readonly SourceLink[] }>()(() => ({ sources: [] }));

resetOnSignOut(() => useSourcesStore.setState(useSourcesStore.getInitialState()));
