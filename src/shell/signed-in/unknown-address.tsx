import { Redirect } from "expo-router";

/** A link that leads nowhere opens a new chat. */
export const UnknownAddress = () => <Redirect href="/" />;
