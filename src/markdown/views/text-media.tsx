import Film from "lucide-react-native/icons/film";
import Picture from "lucide-react-native/icons/image";
import { Pressable } from "react-native";

import { readTextMedia, type TextMedia } from "@/api/text-media";
import { Icon } from "@/design/text/icon";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";
import { accountStore } from "@/utils/stores";

/** The addresses of media from unknown hosts that the user has asked to load. */
const useAllowedMedia = accountStore<{ urls: readonly string[] }>()(() => ({ urls: [] }));

/** Returns a function that tells whether an image or video may load. */
export function useMayLoad(): (media: TextMedia) => boolean {
  const { urls } = useAllowedMedia();
  return ({ url, isTrusted }) => isTrusted || urls.includes(url);
}

/** The image or video at an address, and whether it may load. Undefined if it isn't a web address. */
export function useTextMedia(address: string): (TextMedia & { mayLoad: boolean }) | undefined {
  const mayLoad = useMayLoad();
  const media = readTextMedia(address);
  return media && { ...media, mayLoad: mayLoad(media) };
}

export const loadMedia = ({ url }: TextMedia): void =>
  useAllowedMedia.setState(({ urls }) => ({ urls: [...urls, url] }));

/** A button in place of an image or video from an unknown host. Its address could carry parts of the chat there. */
export function WithheldMedia({ media, kind }: { media: TextMedia; kind: "image" | "video" }) {
  const t = useText();
  return (
    <Pressable
      role="button"
      aria-label={t("chat.open", { name: media.host })}
      className="min-h-12 flex-row items-center gap-2.5 rounded-2xl border border-border bg-card px-4 py-3 active:bg-accent"
      onPress={() => loadMedia(media)}
    >
      <Icon icon={kind === "video" ? Film : Picture} className="size-4 shrink-0 text-muted-foreground" />
      <Text variant="subhead" tone="muted" className="shrink web:break-all">
        {media.host}
      </Text>
    </Pressable>
  );
}
