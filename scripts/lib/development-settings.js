// Gives this process, and all that it starts, the settings of .env and no others: what is built for tests must never
// reach a real service, whatever .env.local and the terminal say.
const { readFileSync } = require("node:fs");
const { join } = require("node:path");

const { parseEnv } = require("@expo/env");

const file = readFileSync(join(__dirname, "../../.env"), "utf8");
Object.assign(process.env, parseEnv(file), { EXPO_NO_DOTENV: "1" });
