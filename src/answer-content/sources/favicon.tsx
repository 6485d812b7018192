/*
 * Shows a site's icon as a small decorative image that screen readers skip, or a link glyph when
 * the address yields no host.
 */
import { Image } from "expo-image";
import Link from "lucide-react-native/icons/link";

import { Icon } from "@/design/text/icon";

import { getFaviconUrl } from "./web-source";

/** The icon of the site that an address leads to. */
export function Favicon({ url, size = 16 }: { url: string; size?: number }) {
  const icon = getFaviconUrl(url);
  const square = { width: size, height: size, flexShrink: 0 };
  // The glyph gets the same square as the image, so rows line up either way.
  if (!icon) return <Icon icon={Link} className="text-muted-foreground" style={square} />;
  return (
    <Image
      source={icon}
      style={{ ...square, borderRadius: size / 4 }}
      contentFit="contain"
      accessible={false}
      aria-hidden
    />
  );
}
