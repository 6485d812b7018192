import { WebContent } from "./web-content";

export type WebPageProps = {
  url: string;
  onLoad: () => void;
  onError: () => void;
};

/** A web page, as large as its parent. */
export const WebPage = ({ url, ...events }: WebPageProps) => <WebContent source={{ uri: url }} {...events} />;
