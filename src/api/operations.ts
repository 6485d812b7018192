// Operations go out through the client, which has to be set up first.
import "./client";

export * from "./generated/sdk.gen";
export * from "./generated/@tanstack/react-query.gen";
