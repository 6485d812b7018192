/**
 * A script for web pages in the app. When a page offers a file that it has made itself (a blob: or data: link with
 * `download`), Android's web view does nothing, so the script posts the file to the app. It reads the file during the
 * click, because many pages revoke a blob's address right after it.
 */
export const FORWARD_DOWNLOADS = `(() => {
  const isDownload = (link) =>
    link instanceof HTMLAnchorElement && link.hasAttribute("download") && /^(blob|data):/.test(link.href);
  const forward = async (link) => {
    const name = link.download;
    const reader = new FileReader();
    reader.onload = () => ReactNativeWebView.postMessage(JSON.stringify({ name, data: reader.result }));
    reader.readAsDataURL(await (await fetch(link.href)).blob());
  };
  addEventListener("click", (event) => {
    const link = event.composedPath().find(isDownload);
    if (!link || event.defaultPrevented) return;
    event.preventDefault();
    forward(link);
  });
  // The listener above gets no clicks of links that the page never added to its document.
  for (const method of ["click", "dispatchEvent"]) {
    const original = HTMLAnchorElement.prototype[method];
    HTMLAnchorElement.prototype[method] = function (...input) {
      const isClick = method === "click" || input[0]?.type === "click";
      if (!isClick || this.isConnected || !isDownload(this)) return original.apply(this, input);
      forward(this);
      return true;
    };
  }
})();`;

export type PageDownload = { name: string; base64: string };

const MAX_NAME_LENGTH = 100;

/** Reads a file that the script has posted. The page may post anything too, so everything is checked. */
export function readPageDownload(message: string): PageDownload | undefined {
  try {
    const { name, data } = JSON.parse(message) as Partial<Record<string, unknown>>;
    const base64 = /^data:[^,]*;base64,([\w+/=]*)$/.exec(String(data))?.[1];
    if (base64 === undefined) return undefined;
    const safe = String(name).replace(/[^\p{L}\p{N}.-]+/gu, "_");
    return { name: safe.replace(/^\.+/, "").slice(-MAX_NAME_LENGTH) || "file", base64 };
  } catch {
    return undefined;
  }
}
