import { CRAFT_RIGHTS } from "./craft-document";
import type { CraftFrameProps } from "./craft-frame";
import { Frame } from "./frame";

/** Sends the craft whenever the site's render page says that it is ready. */
function answerFrame(frame: HTMLIFrameElement, site: string, craft: object): () => void {
  const answer = ({ data, origin, source }: MessageEvent<{ state?: unknown } | null>) => {
    if (origin !== site || source !== frame.contentWindow || data?.state !== "ready") return;
    frame.contentWindow?.postMessage(craft, site);
  };
  window.addEventListener("message", answer);
  return () => window.removeEventListener("message", answer);
}

export function CraftFrame({ site, craft, title, ...events }: CraftFrameProps) {
  return (
    <Frame
      // Another craft begins on a fresh page.
      key={JSON.stringify(craft)}
      ref={(frame) => (frame ? answerFrame(frame, site, craft) : undefined)}
      title={title}
      src={`${site}/render`}
      {...CRAFT_RIGHTS}
      style={{
        // The site paints it with the craft. Until then white would flash in the dark.
        backgroundColor: "transparent",
        // The double click that opened it must not select all of it.
        userSelect: "none",
      }}
      {...events}
    />
  );
}
