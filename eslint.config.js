const { defineConfig, globalIgnores } = require("eslint/config");
const expo = require("eslint-config-expo/flat");
const globals = require("globals");

module.exports = defineConfig([
  globalIgnores(["dist/", "android/", ".expo/", "expo-env.d.ts", "src/uniwind-types.d.ts", "src/api/generated/"]),
  expo,
  {
    files: ["**/*.test.ts", "**/*.test.tsx", "scripts/test-support/**", "scripts/bench/**"],
    languageOptions: { globals: globals.jest },
  },
  { files: ["*.config.js", "e2e/**", "scripts/**", "backend/**"], languageOptions: { globals: globals.node } },
  { files: ["e2e/**"], rules: { "react-hooks/rules-of-hooks": "off" } },
  {
    files: ["src/**/*.tsx"],
    rules: {
      "no-restricted-imports": [
        "error",
        {
          paths: [
            {
              name: "@/i18n",
              importNames: ["t"],
              message: "A view looks texts up with useText(): it follows the language.",
            },
          ],
        },
      ],
    },
  },
]);
