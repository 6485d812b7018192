import { craftDocument } from "./craft-document";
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
export const CraftFrame = ({ site, craft, onLoad, onError }: CraftFrameProps) => (
  <WebContent source={{ html: craftDocument(site, craft), baseUrl: site }} onLoad={onLoad} onError={onError} />
);
