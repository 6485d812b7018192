import { useEffect, useEffectEvent } from "react";
import { TurboModuleRegistry, type TurboModule } from "react-native";
import { WebView, type WebViewMessageEvent, type WebViewProps } from "react-native-webview";

import { FORWARD_DOWNLOADS } from "../media/page-downloads";

type WebContentProps = {
  source: NonNullable<WebViewProps["source"]>;
  /** The colour behind pages that set none. Most expect white. */
  backgroundColor?: string;
  onLoad: () => void;
  onError: () => void;
  /** Called with each message of `FORWARD_DOWNLOADS`. Without it, the page's downloads do nothing. */
  onFile?: (message: string) => void;
};

type WebPages = TurboModule & { hasWebView: () => boolean };

const WEB_ADDRESS = /^(https?|about|data|blob):/i;

/** A web view without access to the app or its files. For phones only: in a browser use `Frame`. */
export function WebContent({ source, backgroundColor = "white", onLoad, onError, onFile }: WebContentProps) {
  // People can switch the phone's web view off, and a page would then end the app.
  const hasWebView = TurboModuleRegistry.getEnforcing<WebPages>("RNCWebViewModule").hasWebView();
  const fail = useEffectEvent(onError);
  useEffect(() => {
    if (!hasWebView) fail();
  }, [hasWebView]);
  if (!hasWebView) return null;
  return (
    <WebView
      source={source}
      style={{ flex: 1, backgroundColor }}
      originWhitelist={["*"]}
      // Links may open other pages, but not other apps.
      onShouldStartLoadWithRequest={(request) => WEB_ADDRESS.test(request.url)}
      setSupportMultipleWindows={false}
      allowFileAccess={false}
      {...(onFile && {
        injectedJavaScriptBeforeContentLoaded: FORWARD_DOWNLOADS,
        injectedJavaScriptBeforeContentLoadedForMainFrameOnly: false,
        onMessage: ({ nativeEvent }: WebViewMessageEvent) => onFile(nativeEvent.data),
      })}
      onLoad={onLoad}
      onError={onError}
      // The caller shows the error. The package would add an English text of its own, which screen readers read.
      renderError={() => <></>}
      // Android ends a page that takes too much memory, and the view would stay blank.
      onRenderProcessGone={onError}
    />
  );
}
