import { browserLocalPersistence, indexedDBLocalPersistence } from "firebase/auth";

import type * as device from "./auth-persistence";

export const authPersistence: typeof device.authPersistence = () => [
  indexedDBLocalPersistence,
  browserLocalPersistence,
];
