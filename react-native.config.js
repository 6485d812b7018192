require("@expo/env").load(__dirname, { silent: true });

/** The packages of services that this build has no id for: they are left out of the app, native parts included. */
const unused = [
  !process.env.FACEBOOK_APP_ID && "react-native-fbsdk-next",
  !process.env.EXPO_PUBLIC_CLARITY_PROJECT_ID && "@microsoft/react-native-clarity",
].filter(Boolean);

module.exports = {
  dependencies: Object.fromEntries(unused.map((name) => [name, { platforms: { android: null } }])),
};
