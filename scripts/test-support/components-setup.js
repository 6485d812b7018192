require("react-native-reanimated").setUpTests();

jest.mock("react-native-keyboard-controller", () => require("react-native-keyboard-controller/jest"));
// react-native-mmkv keeps its values in memory under Jest, but still imports this native part.
jest.mock("react-native-nitro-modules", () => ({ NitroModules: {} }));

// Views are drawn without the style sheet, which would know the colours.
jest.mock("uniwind", () => ({
  ...jest.requireActual("uniwind"),
  useCSSVariable: (name) => name,
}));

// These services exist on a phone only.
jest.mock("@/platform/kits/analytics-providers", () => require("@/platform/kits/analytics-providers.web"));
jest.mock("@/platform/kits/crash-reports", () => require("@/platform/kits/crash-reports.web"));
jest.mock("@/platform/kits/performance", () => require("@/platform/kits/performance.web"));
jest.mock("@/platform/kits/app-check", () => require("@/platform/kits/app-check.web"));

// Nobody is signed in.
jest.mock("@/api/session/auth-service", () => ({ authService: { currentUser() {}, getIdToken() {} } }));

// What the program notes while all goes well is no news in a test.
console.info = () => {};
console.debug = () => {};
