import type { WebPageProps } from "./web-page";

/** A browser doesn't tell when the page of another site fails to load. */
export function WebPage({ url, onLoad }: WebPageProps) {
  return (
    <iframe
      title={url}
      src={url}
      referrerPolicy="no-referrer"
      style={{ flex: 1, width: "100%", border: 0 }}
      onLoad={onLoad}
    />
  );
}
