import { WebView } from "react-native-webview";

export type WebPageProps = {
  /** On the web. */
  url: string;
  onLoad: () => void;
  onError: () => void;
};

const WEB_ADDRESS = /^(https?|about|data|blob):/i;

/** A page of the web; fills its parent. */
export function WebPage({ url, onLoad, onError }: WebPageProps) {
  return (
    <WebView
      source={{ uri: url }}
      style={{ flex: 1, backgroundColor: "transparent" }}
      originWhitelist={["*"]}
      // A page may lead to others, but not into other apps.
      onShouldStartLoadWithRequest={(request) => WEB_ADDRESS.test(request.url)}
      setSupportMultipleWindows={false}
      allowFileAccess={false}
      onLoad={onLoad}
      onError={onError}
    />
  );
}
