export * from "./project-details";
export * from "./sharing";
export * from "./support";
export * from "./user-settings";
