import { getReactNativePersistence, type Persistence } from "firebase/auth";
import { createMMKV } from "react-native-mmkv";

/** Where the sign-in service keeps the signed-in user between runs. */
export function authPersistence(): Persistence | Persistence[] {
  const store = createMMKV({ id: "sign-in" });
  return getReactNativePersistence({
    getItem: async (key) => store.getString(key) ?? null,
    setItem: async (key, value) => store.set(key, value),
    removeItem: async (key) => void store.remove(key),
  });
}
