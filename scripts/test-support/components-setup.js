require("react-native-reanimated").setUpTests();

jest.mock("react-native-keyboard-controller", () => require("react-native-keyboard-controller/jest"));
// react-native-mmkv keeps its values in memory under Jest, but still imports this native part.
jest.mock("react-native-nitro-modules", () => ({ NitroModules: {} }));
