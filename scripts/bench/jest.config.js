const { projects } = require("../../jest.config.js");

/** @type {import('jest').Config} */
module.exports = {
  ...projects.find(({ displayName }) => displayName === "logic"),
  rootDir: "../..",
  testMatch: ["<rootDir>/scripts/bench/measure.js"],
};
