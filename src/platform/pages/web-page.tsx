import { WebContent } from "./web-content";

export type WebPageProps = {
  /** On the web. */
  url: string;
  onLoad: () => void;
  onError: () => void;
};

/** A page of the web; fills its parent. */
export const WebPage = ({ url, ...events }: WebPageProps) => <WebContent source={{ uri: url }} {...events} />;
