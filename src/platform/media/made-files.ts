/**
 * For the frames of a web page on a phone: hands files that the page has made itself to the app, since the system's web
 * view drops them. A page often forgets a file right after the click, so reading begins within the click.
 */
export const HAND_OVER_FILES = `(() => {
  const isMade = (link) =>
    link instanceof HTMLAnchorElement && link.hasAttribute("download") && /^(blob|data):/.test(link.href);
  const handOver = async (link) => {
    const name = link.download;
    const reader = new FileReader();
    reader.onload = () => ReactNativeWebView.postMessage(JSON.stringify({ name, data: reader.result }));
    reader.readAsDataURL(await (await fetch(link.href)).blob());
  };
  addEventListener("click", (event) => {
    const link = event.composedPath().find(isMade);
    if (!link || event.defaultPrevented) return;
    event.preventDefault();
    handOver(link);
  });
  // The click of a link that stands in no page reaches nobody else.
  for (const method of ["click", "dispatchEvent"]) {
    const own = HTMLAnchorElement.prototype[method];
    HTMLAnchorElement.prototype[method] = function (...input) {
      const isClick = method === "click" || input[0]?.type === "click";
      if (!isClick || this.isConnected || !isMade(this)) return own.apply(this, input);
      handOver(this);
      return true;
    };
  }
})();`;

export type MadeFile = { name: string; base64: string };

const LONGEST_NAME = 100;

/** Reads what a page has handed over. The page is foreign, so it may be anything. */
export function readMadeFile(message: string): MadeFile | undefined {
  try {
    const { name, data } = JSON.parse(message) as Partial<Record<string, unknown>>;
    const base64 = /^data:[^,]*;base64,([\w+/=]*)$/.exec(String(data))?.[1];
    if (base64 === undefined) return undefined;
    const safe = String(name).replace(/[^\p{L}\p{N}.-]+/gu, "_");
    return { name: safe.replace(/^\.+/, "").slice(-LONGEST_NAME) || "file", base64 };
  } catch {
    return undefined;
  }
}
