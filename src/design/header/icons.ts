/*
 * Maps the names of actions and things to glyph components of lucide-react-native, so that a
 * caller states a meaning and the choice of glyph stays in one place. Each glyph comes from its
 * own module path instead of the package's index, so the bundler needn't go through the whole icon
 * set. A key need not match its glyph's name: `menu` is the three vertical dots, while the `Menu`
 * glyph belongs to `drawer`. The imports `File` and `Image` hide the globals of the same names in
 * this module.
 */
import Archive from "lucide-react-native/icons/archive";
import ArrowLeft from "lucide-react-native/icons/arrow-left";
import ChartPie from "lucide-react-native/icons/chart-pie";
import Check from "lucide-react-native/icons/check";
import Code from "lucide-react-native/icons/code";
import Copy from "lucide-react-native/icons/copy";
import Download from "lucide-react-native/icons/download";
import EllipsisVertical from "lucide-react-native/icons/ellipsis-vertical";
import Eye from "lucide-react-native/icons/eye";
import File from "lucide-react-native/icons/file";
import Folder from "lucide-react-native/icons/folder";
import FolderInput from "lucide-react-native/icons/folder-input";
import FolderMinus from "lucide-react-native/icons/folder-minus";
import FolderPlus from "lucide-react-native/icons/folder-plus";
import Image from "lucide-react-native/icons/image";
import Layers from "lucide-react-native/icons/layers";
import Link from "lucide-react-native/icons/link";
import Mail from "lucide-react-native/icons/mail";
import Menu from "lucide-react-native/icons/menu";
import Pencil from "lucide-react-native/icons/pencil";
import Pin from "lucide-react-native/icons/pin";
import PinOff from "lucide-react-native/icons/pin-off";
import Play from "lucide-react-native/icons/play";
import Plus from "lucide-react-native/icons/plus";
import Share from "lucide-react-native/icons/share-2";
import SquarePen from "lucide-react-native/icons/square-pen";
import ThumbsDown from "lucide-react-native/icons/thumbs-down";
import ThumbsUp from "lucide-react-native/icons/thumbs-up";
import Trash from "lucide-react-native/icons/trash-2";
import UserMinus from "lucide-react-native/icons/user-minus";
import Users from "lucide-react-native/icons/users";
import X from "lucide-react-native/icons/x";

/** The icons of headers and menus, by what they do or stand for. */
export const ICONS = {
  add: Plus,
  archive: Archive,
  back: ArrowLeft,
  check: Check,
  close: X,
  code: Code,
  copy: Copy,
  delete: Trash,
  dislike: ThumbsDown,
  download: Download,
  drawer: Menu,
  edit: Pencil,
  email: Mail,
  file: File,
  folder: Folder,
  "folder-add": FolderPlus,
  "folder-remove": FolderMinus,
  like: ThumbsUp,
  link: Link,
  members: Users,
  menu: EllipsisVertical,
  move: FolderInput,
  newChat: SquarePen,
  photo: Image,
  pin: Pin,
  preview: Play,
  project: Layers,
  "remove-member": UserMinus,
  share: Share,
  unpin: PinOff,
  usage: ChartPie,
  view: Eye,
};

/**
 * Derived from the keys, so a new entry extends this union by itself, and renaming one is a type
 * error wherever the old name is still used as an `IconName`. `"folder-add"` fits, `"FolderPlus"`
 * doesn't.
 */
export type IconName = keyof typeof ICONS;
