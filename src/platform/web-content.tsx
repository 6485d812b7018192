import { WebView, type WebViewProps } from "react-native-webview";

type WebContentProps = {
  source: NonNullable<WebViewProps["source"]>;
  /** The colour behind pages that have none. Most count on white. */
  ground?: string;
  onLoad: () => void;
  onError: () => void;
};

const WEB_ADDRESS = /^(https?|about|data|blob):/i;

/** What comes from the web reaches nothing of the app and no files. For the phone only: browsers have frames. */
export function WebContent({ source, ground = "white", onLoad, onError }: WebContentProps) {
  return (
    <WebView
      source={source}
      style={{ flex: 1, backgroundColor: ground }}
      originWhitelist={["*"]}
      // A page may lead to others, but not into other apps.
      onShouldStartLoadWithRequest={(request) => WEB_ADDRESS.test(request.url)}
      setSupportMultipleWindows={false}
      allowFileAccess={false}
      allowsInlineMediaPlayback
      onLoad={onLoad}
      onError={onError}
      // Whoever shows the page says that it failed. The package would add its own English words, which screen readers read.
      renderError={() => <></>}
      // The system ends what takes too much memory; the view then stays blank.
      onRenderProcessGone={onError}
    />
  );
}
