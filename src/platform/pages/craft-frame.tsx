import { useEffect, useEffectEvent, useRef } from "react";
import { View } from "react-native";

import { craftDocument } from "./craft-document";
import { writeToCache } from "../media/cached-file";
import { readPageDownload } from "../media/page-downloads";
import { shareMedia } from "../media/media-file";
import { sendRequest } from "../device/send-request";
import { WebContent } from "./web-content";

export type CraftFrameProps = {
  /** The origin of the crafts site. Generated code runs there, where it can't reach the app's data. */
  site: string;
  /** Sent to the site's render page. */
  craft: object;
  title: string;
  onLoad: () => void;
  onError: () => void;
};

/** A running craft, as large as its parent. */
export function CraftFrame({ site, craft, onLoad, onError }: CraftFrameProps) {
  const fail = useEffectEvent(onError);
  // The page around the craft is part of the app and always loads, so this finds out whether the site can be reached.
  useEffect(() => {
    sendRequest(`${site}/render`, { method: "HEAD" }).catch(() => fail());
  }, [site]);
  const wasTouched = useRef(false);

  /** One file for each touch. Otherwise a craft could open share sheets without end. */
  function offerFile(message: string) {
    const file = readPageDownload(message);
    if (!file || !wasTouched.current) return;
    wasTouched.current = false;
    shareMedia({ name: file.name, source: writeToCache(file.base64, file.name) }).catch((failure: unknown) =>
      console.warn("A craft's file could not be shared", failure),
    );
  }

  return (
    <View style={{ flex: 1 }} onTouchStart={() => (wasTouched.current = true)}>
      <WebContent
        source={{ html: craftDocument(site, craft), baseUrl: site }}
        // The site sets the background. Until it has loaded, white would flash in the dark scheme.
        backgroundColor="transparent"
        onLoad={onLoad}
        onError={onError}
        onFile={offerFile}
      />
    </View>
  );
}
