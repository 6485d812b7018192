// Configures the generated client before any operation uses it.
import "./client";

export * from "./generated/sdk.gen";
export * from "./generated/@tanstack/react-query.gen";
