require("react-native-reanimated").setUpTests();
// What a test waits for may take longer than the usual second on a busy machine.
require("@testing-library/react-native").configure({ asyncUtilTimeout: 15_000 });

jest.mock("react-native-keyboard-controller", () => require("react-native-keyboard-controller/jest"));
// react-native-mmkv keeps its values in memory under Jest, but still imports this native part.
jest.mock("react-native-nitro-modules", () => ({ NitroModules: {} }));

// The style sheet isn't loaded in tests, so its variables have no values.
jest.mock("uniwind", () => ({
  ...jest.requireActual("uniwind"),
  useCSSVariable: (name) => name,
}));

// Their native parts exist on a phone only.
jest.mock("@/platform/kits/analytics-providers", () => require("@/platform/kits/analytics-providers.web"));
jest.mock("@/platform/kits/crash-reports", () => require("@/platform/kits/crash-reports.web"));
jest.mock("@/platform/kits/performance", () => require("@/platform/kits/performance.web"));
jest.mock("@/platform/kits/app-check", () => require("@/platform/kits/app-check.web"));

// No user is signed in.
jest.mock("@/api/auth/auth-service", () => ({ authService: { currentUser() {}, getIdToken() {} } }));

// Info logs would only clutter the test output.
console.info = () => {};
console.debug = () => {};
