/*
 * Turns the name of a menu action into its Lucide glyph and draws it in the menu's size and
 * stroke. The table of glyphs is the single source: the type of the names derives from it, and the
 * component looks its glyph up there. Each glyph comes from its own module, so the rest of the set
 * isn't pulled in.
 */
import Archive from "lucide-react-native/icons/archive";
import Copy from "lucide-react-native/icons/copy";
import Eye from "lucide-react-native/icons/eye";
import Folder from "lucide-react-native/icons/folder";
import FolderInput from "lucide-react-native/icons/folder-input";
import FolderMinus from "lucide-react-native/icons/folder-minus";
import FolderPlus from "lucide-react-native/icons/folder-plus";
import Link from "lucide-react-native/icons/link";
import Mail from "lucide-react-native/icons/mail";
import Pencil from "lucide-react-native/icons/pencil";
import Pin from "lucide-react-native/icons/pin";
import PinOff from "lucide-react-native/icons/pin-off";
import Share from "lucide-react-native/icons/share-2";
import Trash from "lucide-react-native/icons/trash-2";
import UserMinus from "lucide-react-native/icons/user-minus";

import { Icon } from "../text/icon";

const GLYPHS = {
  archive: Archive,
  copy: Copy,
  delete: Trash,
  edit: Pencil,
  email: Mail,
  folder: Folder,
  "folder-add": FolderPlus,
  "folder-remove": FolderMinus,
  link: Link,
  move: FolderInput,
  pin: Pin,
  "remove-member": UserMinus,
  share: Share,
  unpin: PinOff,
  view: Eye,
};

/**
 * A new entry above widens this type; a name without a glyph doesn't compile.
 */
export type HoldMenuIconName = keyof typeof GLYPHS;

export function HoldMenuIcon({ name, destructive = false }: { name: HoldMenuIconName; destructive?: boolean }) {
  // Both class names are written out whole, since Tailwind finds classes by scanning the source
  // for complete names.
  const color = destructive ? "text-destructive" : "text-foreground";
  return <Icon icon={GLYPHS[name]} strokeWidth={1.9} className={`size-[22px] ${color}`} />;
}
