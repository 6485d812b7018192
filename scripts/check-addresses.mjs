// Refuses a build for a store whose settings name a server on the computer that builds it.
import env from "@expo/env";

// Metro has the same default. It decides which .env files are read.
process.env.NODE_ENV ??= "production";
env.load(process.cwd(), { silent: true });

const LOCAL = /^https?:\/\/(localhost|127\.0\.0\.1|10\.0\.2\.2|\[::1\])(?![\w.-])/;
const wrong = Object.keys(process.env).filter(
  (name) => name.startsWith("EXPO_PUBLIC_") && LOCAL.test(process.env[name]),
);

for (const name of wrong) console.error(`${name} is ${process.env[name]}, which other phones can't reach.`);
if (wrong.length > 0) console.error("Set the real addresses in .env.local or the environment: see README.");
process.exitCode = wrong.length > 0 ? 1 : 0;
