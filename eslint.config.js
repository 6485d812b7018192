const { defineConfig, globalIgnores } = require("eslint/config");
const expo = require("eslint-config-expo/flat");
const globals = require("globals");

/** The folders of src/, from the roof down: a room imports only from rooms below it. */
const ROOMS = [
  "workbench",
  "app",
  "chat-screen",
  "shell",
  "projects",
  "drawer",
  "composer",
  "attachments",
  "conversation",
  "answer-content",
  "account",
  "chat",
  "models",
  "markdown",
  "design",
  "api",
  "i18n",
  "utils",
  "platform",
];
const zones = [
  ...ROOMS.slice(1).map((room, index) => ({
    target: `./src/${room}`,
    from: ROOMS.slice(0, index + 1).map((above) => `./src/${above}`),
    message: "That room stands above this one.",
  })),
  {
    target: "./src/chat/{tree,parts,store,live,turn,staged}/**",
    from: ["./src/design/**", "./src/markdown/!(parser)/**", "./src/markdown/*", "./node_modules/react-native/**"],
    message: "A whole turn runs and is tested without a screen.",
  },
];

/** One way to write each thing. */
const ONE_WAY = [
  {
    selector: "Identifier[name=/^set(Is|Has|Was)[A-Z]/]",
    message: "A setter is named without the verb: isOpen, setOpen.",
  },
  { selector: "PrivateIdentifier", message: "A private member is marked with the word private." },
  { selector: "JSXAttribute[name.name='accessibilityRole']", message: "Write role." },
  {
    selector: "JSXOpeningElement:not([name.name='Image']) > JSXAttribute[name.name='accessibilityLabel']",
    message: "Write aria-label.",
  },
  {
    selector: "JSXOpeningElement[name.name='Pressable'] > JSXAttribute[name.name='onLongPress']",
    message: "Write {...longPressable()}, which offers the long press to screen readers too.",
  },
  {
    selector: "JSXOpeningElement[name.name='Image'] > JSXAttribute[name.name='alt']",
    message: "Write accessibilityLabel: browsers get nothing from alt.",
  },
];

const LACKING = "The phone's engine lacks it.";
const lacking = (object, ...properties) => properties.map((property) => ({ object, property, message: LACKING }));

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
    files: ["**/*.ts", "**/*.tsx"],
    rules: {
      "@typescript-eslint/consistent-type-definitions": ["error", "type"],
      "no-restricted-syntax": ["error", ...ONE_WAY],
    },
  },
  {
    files: ["src/**/*.ts", "src/**/*.tsx"],
    settings: { "import/resolver": { typescript: true } },
    rules: {
      // The React Compiler silently skips components with these faults, which are then drawn anew far too often.
      "react-hooks/hooks": "error",
      "react-hooks/invariant": "error",
      "react-hooks/todo": "error",
      "import/no-restricted-paths": ["error", { zones }],
      "import/no-cycle": ["error", { ignoreExternal: true }],
      "import/order": [
        "error",
        {
          groups: ["builtin", "external", "internal", ["parent", "sibling", "index"]],
          pathGroups: [{ pattern: "@/**", group: "internal" }],
          "newlines-between": "always",
        },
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
  {
    // What browsers and Node know, and the phone's engine doesn't.
    files: ["src/**/*.ts", "src/**/*.tsx"],
    ignores: ["**/*.test.*", "**/*.bench.ts", "**/*.web.*", "**/test-support.ts"],
    rules: {
      "no-restricted-globals": [
        "error",
        ...["structuredClone", "crypto", "Iterator", "FinalizationRegistry"].map((name) => ({
          name,
          message: LACKING,
        })),
      ],
      "no-restricted-properties": [
        "error",
        { property: "toSorted", message: LACKING },
        ...lacking("Object", "groupBy"),
        ...lacking("Map", "groupBy"),
        ...lacking("Array", "fromAsync"),
        ...lacking("AbortSignal", "any", "timeout"),
      ],
      "no-restricted-syntax": [
        "error",
        ...ONE_WAY,
        {
          selector: "ImportDeclaration[source.value='zustand'] > ImportSpecifier[imported.name='create']",
          message: "Say whose state it is, with accountStore or deviceStore: the account's goes at sign-out.",
        },
        {
          selector:
            "MemberExpression[object.name='Intl'][property.name!=/^(Collator|DateTimeFormat|NumberFormat|getCanonicalLocales)$/]",
          message: LACKING,
        },
        {
          selector:
            "MemberExpression[property.name=/^(map|filter|flatMap|forEach|reduce|some|every|find|take|drop|toArray)$/] > CallExpression.object[arguments.length=0][callee.property.name=/^(values|keys|entries)$/]",
          message: `An iterator has no such method: spread it into a list. ${LACKING}`,
        },
        { selector: "Literal[regex.flags=/v/]", message: LACKING },
      ],
    },
  },
]);
