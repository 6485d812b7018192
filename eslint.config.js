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
    // One way to write each thing.
    files: ["**/*.ts", "**/*.tsx"],
    rules: {
      "@typescript-eslint/consistent-type-definitions": ["error", "type"],
      "no-restricted-syntax": [
        "error",
        {
          selector: "Identifier[name=/^set(Is|Has|Was)[A-Z]/]",
          message: "A setter is named without the verb: isOpen, setOpen.",
        },
        { selector: "PrivateIdentifier", message: "A private member is marked with the word private." },
        { selector: "JSXAttribute[name.name='accessibilityRole']", message: "Write role." },
        { selector: "JSXAttribute[name.name='accessibilityLabel']", message: "Write aria-label, or alt on an image." },
      ],
    },
  },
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
