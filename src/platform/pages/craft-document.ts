/** Attributes of a craft's iframe: what the craft may do. */
export const CRAFT_RIGHTS = {
  sandbox: "allow-scripts allow-same-origin allow-downloads allow-forms",
  allow: "clipboard-write",
};

/**
 * The page that shows a craft on a phone. It contains the crafts site's render page in a frame, and sends the craft
 * there when that page says that it is ready.
 */
export const craftDocument = (site: string, craft: object): string => `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover">
<style>html, body, iframe { display: block; width: 100%; height: 100%; margin: 0; border: 0 }</style>
<script>
const site = ${asScript(site)};
const craft = ${asScript(craft)};
addEventListener("message", ({ data, origin }) => {
  if (origin !== site || !data || data.state !== "ready") return;
  document.querySelector("iframe").contentWindow.postMessage(craft, site);
});
</script>
</head>
<body><iframe src="${site}/render" sandbox="${CRAFT_RIGHTS.sandbox}" allow="${CRAFT_RIGHTS.allow}"></iframe></body>
</html>`;

/** Escapes "<": a closing script tag in the craft would end the script. */
const asScript = (value: unknown) => JSON.stringify(value).replaceAll("<", "\\u003c");
