/*
 * Maps the attachment panel's own icon names to Lucide glyphs and draws the chosen one through the
 * shared `Icon`. The type of the names is derived from the map, so a new entry is at once a valid
 * name, and a name without a glyph doesn't compile.
 */
import Brain from "lucide-react-native/icons/brain";
import Camera from "lucide-react-native/icons/camera";
import ChevronLeft from "lucide-react-native/icons/chevron-left";
import CircleAlert from "lucide-react-native/icons/circle-alert";
import Ellipsis from "lucide-react-native/icons/ellipsis";
import ImageIcon from "lucide-react-native/icons/image";
import Mic from "lucide-react-native/icons/mic";
import Paperclip from "lucide-react-native/icons/paperclip";
import Plus from "lucide-react-native/icons/plus";
import SwitchCamera from "lucide-react-native/icons/switch-camera";
import X from "lucide-react-native/icons/x";
import Zap from "lucide-react-native/icons/zap";
import ZapOff from "lucide-react-native/icons/zap-off";

import { Icon, type IconGlyph } from "@/design/text/icon";

/**
 * `satisfies` checks that each value is a glyph but keeps the literal keys. An annotation as
 * `Record<string, IconGlyph>` would widen `PanelIconName` to `string`.
 */
const GLYPHS = {
  alert: CircleAlert,
  brain: Brain,
  camera: Camera,
  "camera-flip": SwitchCamera,
  "chevron-left": ChevronLeft,
  close: X,
  ellipsis: Ellipsis,
  flash: Zap,
  "flash-off": ZapOff,
  mic: Mic,
  paperclip: Paperclip,
  photos: ImageIcon,
  plus: Plus,
} satisfies Record<string, IconGlyph>;

export type PanelIconName = keyof typeof GLYPHS;

type PanelIconProps = { name: PanelIconName; size: number; color: string };

/** The line glyphs of the attachment panel and the strip. */
export function PanelIcon({ name, size, color }: PanelIconProps) {
  return <Icon icon={GLYPHS[name]} style={{ width: size, height: size, color }} />;
}
