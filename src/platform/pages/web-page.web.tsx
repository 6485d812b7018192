/*
 * Shows the page in a `Frame` and sends its site no referrer.
 */
import { Frame } from "./frame";
import type { WebPageProps } from "./web-page";

export const WebPage = ({ url, ...events }: WebPageProps) => (
  <Frame title={url} src={url} referrerPolicy="no-referrer" {...events} />
);
