import { WebView, type WebViewMessageEvent, type WebViewProps } from "react-native-webview";

import { HAND_OVER_FILES } from "../media/made-files";

type WebContentProps = {
  source: NonNullable<WebViewProps["source"]>;
  /** The colour behind pages that have none. Most count on white. */
  ground?: string;
  onLoad: () => void;
  onError: () => void;
  /** Takes what `HAND_OVER_FILES` hands over. Missing for pages that have nothing to give. */
  onFile?: (message: string) => void;
};

const WEB_ADDRESS = /^(https?|about|data|blob):/i;

/** What comes from the web reaches nothing of the app and no files. For the phone only: browsers have frames. */
export function WebContent({ source, ground = "white", onLoad, onError, onFile }: WebContentProps) {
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
      {...(onFile && {
        injectedJavaScriptBeforeContentLoaded: HAND_OVER_FILES,
        injectedJavaScriptBeforeContentLoadedForMainFrameOnly: false,
        onMessage: ({ nativeEvent }: WebViewMessageEvent) => onFile(nativeEvent.data),
      })}
      onLoad={onLoad}
      onError={onError}
      // Whoever shows the page says that it failed. The package would add its own English words, which screen readers read.
      renderError={() => <></>}
      // The system ends what takes too much memory; the view then stays blank.
      onRenderProcessGone={onError}
    />
  );
}
