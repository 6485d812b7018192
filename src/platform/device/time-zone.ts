import { getCalendars } from "expo-localization";

/** "Europe/Lisbon" */
export const deviceTimeZone = (): string => getCalendars()[0]?.timeZone ?? "UTC";
