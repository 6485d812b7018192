import { CRAFT_RIGHTS } from "./craft-document";
import type { CraftFrameProps } from "./craft-frame";
import { Frame } from "./frame";

/** Sends the craft whenever the site's render page says that it is ready. */
function sendCraft(frame: HTMLIFrameElement, site: string, craft: object): () => void {
  const onMessage = ({ data, origin, source }: MessageEvent<{ state?: unknown } | null>) => {
    if (origin !== site || source !== frame.contentWindow || data?.state !== "ready") return;
    frame.contentWindow?.postMessage(craft, site);
  };
  window.addEventListener("message", onMessage);
  return () => window.removeEventListener("message", onMessage);
}

export function CraftFrame({ site, craft, title, ...events }: CraftFrameProps) {
  return (
    <Frame
      // Loads the page again for another craft.
      key={JSON.stringify(craft)}
      ref={(frame) => (frame ? sendCraft(frame, site, craft) : undefined)}
      title={title}
      src={`${site}/render`}
      {...CRAFT_RIGHTS}
      style={{
        // The site sets the background. Until it has loaded, white would flash in the dark scheme.
        backgroundColor: "transparent",
        // A double click that opened the craft would select all of its text.
        userSelect: "none",
      }}
      {...events}
    />
  );
}
