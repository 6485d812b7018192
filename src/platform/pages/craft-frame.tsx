import { useEffect, useEffectEvent, useRef } from "react";
import { View } from "react-native";

import { craftDocument } from "./craft-document";
import { writeCopy } from "../media/local-copy";
import { readMadeFile } from "../media/made-files";
import { shareMedia } from "../media/media-file";
import { sendRequest } from "../device/send-request";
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
  const wasTouched = useRef(false);

  /** One file for a touch: a craft must not open one share sheet after the other. */
  function offerFile(message: string) {
    const file = readMadeFile(message);
    if (!file || !wasTouched.current) return;
    wasTouched.current = false;
    shareMedia({ name: file.name, source: writeCopy(file.base64, file.name) }).catch((failure: unknown) =>
      console.warn("A craft's file could not be shared", failure),
    );
  }

  return (
    <View style={{ flex: 1 }} onTouchStart={() => (wasTouched.current = true)}>
      <WebContent
        source={{ html: craftDocument(site, craft), baseUrl: site }}
        // The site paints it with the craft. Until then white would flash in the dark.
        ground="transparent"
        onLoad={onLoad}
        onError={onError}
        onFile={offerFile}
      />
    </View>
  );
}
