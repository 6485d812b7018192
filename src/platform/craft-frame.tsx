import { useEffect, useEffectEvent } from "react";

import { craftDocument } from "./craft-document";
import { sendRequest } from "./send-request";
import { WebContent } from "./web-content";

export type CraftFrameProps = {
  /** The origin of the crafts site. Generated code runs there, where nothing of the app is. */
  site: string;
  /** What the site's render page is sent. */
  craft: object;
  title: string;
  onLoad: () => void;
  onError: () => void;
};

/** A craft at work; fills its parent. */
export function CraftFrame({ site, craft, onLoad, onError }: CraftFrameProps) {
  const fail = useEffectEvent(onError);
  // The page around the craft comes from the app itself, so it loads also when the site is out of reach.
  useEffect(() => {
    sendRequest(`${site}/render`, { method: "HEAD" }).catch(() => fail());
  }, [site]);
  return (
    <WebContent
      source={{ html: craftDocument(site, craft), baseUrl: site }}
      // The site paints it with the craft. Until then white would flash in the dark.
      ground="transparent"
      onLoad={onLoad}
      onError={onError}
    />
  );
}
