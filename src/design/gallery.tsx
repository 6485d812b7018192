/*
 * Renders a page of samples for each group of controls, with a row of chips to switch between
 * them. The open group is kept in the route's parameter rather than in state: a chip sets the
 * parameter, and the next render looks the page up in GROUPS. Each page holds its own sample
 * state, and its callbacks change only that, apart from the appearance row and the links.
 */
import { useLocalSearchParams, useRouter } from "expo-router";
import ArrowUp from "lucide-react-native/icons/arrow-up";
import Inbox from "lucide-react-native/icons/inbox";
import Plus from "lucide-react-native/icons/plus";
import Search from "lucide-react-native/icons/search";
import Sparkles from "lucide-react-native/icons/sparkles";
import Trash from "lucide-react-native/icons/trash-2";
import { useState, type ReactNode } from "react";
import { Pressable, ScrollView, View } from "react-native";

import { longPressable } from "@/platform/interaction/long-press";

import { Button } from "./controls/button";
import type { ButtonVariant } from "./controls/button-variants";
import { Chip } from "./controls/chip";
import { IconButton } from "./controls/icon-button";
import { Spinner } from "./controls/spinner";
import { TextField } from "./controls/text-field";
import { AppearanceRow } from "./dialogs/appearance-row";
import { BottomSheet, type BottomSheetProps } from "./dialogs/bottom-sheet";
import { ConfirmDialog } from "./dialogs/confirm-dialog";
import { PromptDialog } from "./dialogs/prompt-dialog";
import { DotMatrix } from "./effects/dot-matrix";
import { ComposerScrim, HeaderScrim } from "./effects/scrims";
import { ShimmerText } from "./effects/shimmer-text";
import { SlidingWindow } from "./effects/sliding-window";
import { ListEmpty, ListError, ListLoading } from "./lists/list-states";
import { Row } from "./lists/row";
import { Section } from "./lists/section";
import { SheetScrollView } from "./lists/sheet-scroll-view";
import { SwitchRow } from "./lists/switch-row";
import { HoldMenu, readLongPress, type HoldMenuAnchor, type HoldMenuRow } from "./panels/hold-menu";
import { Icon } from "./text/icon";
import { Text, type TextTone, type TextVariant } from "./text/text";
import { useAppearance } from "./theme/appearance";
import { useThemeColor } from "./theme/colors";

/**
 * Listed by hand: a variant that is added to the type compiles without an entry here, but then it
 * has no sample. The same goes for the tones and the button variants below.
 */
const VARIANTS: TextVariant[] = [
  "title-1",
  "title-2",
  "title-3",
  "body",
  "prose",
  "callout",
  "subhead",
  "footnote",
  "prose-footnote",
  "caption",
  "caption-2",
];
const TONES: TextTone[] = ["default", "muted", "destructive", "success", "warning", "info"];
const BUTTONS: ButtonVariant[] = ["primary", "secondary", "ghost", "info", "destructive"];
/**
 * The space at the end keeps the copies apart when the passage is repeated. Effects takes its
 * first 40 characters, which end after "a little".
 */
const PASSAGE =
  "The tide comes in twice a day, a little later each time, because the moon has moved on while the earth was turning. ";

/**
 * The keys serve as the chips' labels and as the values of the route's parameter, and their order
 * is that of the chips. The pages can be named here before their definitions because function
 * declarations are hoisted.
 */
const GROUPS = {
  text: Type,
  buttons: Buttons,
  fields: Fields,
  lists: Lists,
  states: ListStates,
  layers: Layers,
  effects: Effects,
};

/** Every control of the design system, to be looked at while it is worked on. */
export function Gallery() {
  const { group } = useLocalSearchParams<{ group?: keyof typeof GROUPS }>();
  const router = useRouter();
  // The parameter can hold any text from a URL, whatever its type says. The check for an own key
  // sends unknown names, and inherited ones such as "toString", to the text page.
  const open = group && Object.hasOwn(GROUPS, group) ? group : "text";
  // The capital letter makes JSX treat the variable as a component. Each group is a different
  // component, so a switch unmounts the old page and its state starts afresh on return.
  const Group = GROUPS[open];
  return (
    <View className="flex-1 bg-background pt-safe">
      <ScrollView horizontal style={{ flexGrow: 0 }} contentContainerClassName="gap-2 px-5 py-3">
        {Object.keys(GROUPS).map((name) => (
          <Chip key={name} label={name} isSelected={name === open} onPress={() => router.setParams({ group: name })} />
        ))}
      </ScrollView>
      <Group />
    </View>
  );
}

/**
 * For pages whose content simply scrolls. Lists brings its own scroll view without padding at the
 * sides, and ListStates and Effects fill the height without scrolling as a whole.
 */
function Page({ children }: { children: ReactNode }) {
  return <ScrollView contentContainerClassName="gap-6 px-5 pt-3 pb-10">{children}</ScrollView>;
}

/**
 * The icons differ in how their size is given: by a class, not at all, and by a height in the
 * style. One is also filled, and one has a thinner stroke.
 */
function Type() {
  return (
    <Page>
      <View className="gap-3">
        {VARIANTS.map((variant) => (
          <Text key={variant} variant={variant} tone="default">
            {variant}: calm and precise
          </Text>
        ))}
      </View>
      <View className="gap-1">
        {TONES.map((tone) => (
          <Text key={tone} variant="body" weight="medium" tone={tone}>
            The tone {tone}
          </Text>
        ))}
      </View>
      <View className="flex-row items-center gap-4">
        <Icon icon={Sparkles} className="size-4 text-muted-foreground" />
        <Icon icon={Sparkles} className="size-5 text-foreground" />
        <Icon icon={Sparkles} className="text-info" filled />
        <Icon icon={Sparkles} style={{ height: 32 }} className="text-destructive" strokeWidth={1} />
      </View>
    </Page>
  );
}

/**
 * Each variant gets seven samples: four ready to press, in both sizes, then one that is loading
 * and two that are disabled. The last button stands outside the loop and names no variant, so it
 * shows the default one, with a label too long for its line.
 */
function Buttons() {
  return (
    <Page>
      {BUTTONS.map((variant) => (
        <View key={variant} className="gap-3">
          <View className="flex-row items-center gap-3">
            <Button label="Continue" variant={variant} />
            <Button label="Add" icon={Plus} variant={variant} size="sm" />
            <IconButton icon={ArrowUp} label="Send" variant={variant} />
            <IconButton icon={ArrowUp} label="Send" variant={variant} size="sm" />
          </View>
          <View className="flex-row items-center gap-3">
            <Button label="Continue" variant={variant} isLoading />
            <Button label="Add" icon={Plus} variant={variant} size="sm" disabled />
            <IconButton icon={ArrowUp} label="Send" variant={variant} disabled />
          </View>
        </View>
      ))}
      <Button label="A label that is much too long to fit into one line of a telephone" icon={Plus} />
    </Page>
  );
}

/**
 * The text fields get neither a value nor a change handler, so the page keeps nothing of what is
 * typed; only the chips have state.
 */
function Fields() {
  // Holds one label, so choosing a chip deselects the one before. "Magic" stands outside the loop
  // because of its icon, but shares this state.
  const [chosen, choose] = useState("All");
  return (
    <Page>
      <TextField label="Name" placeholder="Your name" />
      <TextField label="Email" defaultValue="mara@example" error="Enter a valid email address." />
      <TextField label="Instructions" placeholder="How should the answers sound?" multiline />
      <View className="flex-row flex-wrap gap-2">
        {["All", "Reasoning", "Fast"].map((label) => (
          <Chip key={label} label={label} isSelected={label === chosen} onPress={() => choose(label)} />
        ))}
        <Chip label="Magic" icon={Sparkles} isSelected={chosen === "Magic"} onPress={() => choose("Magic")} />
      </View>
      <View className="flex-row items-center gap-4">
        <Spinner />
        <Spinner className="size-4" />
      </View>
    </Page>
  );
}

/**
 * The null among the rows is what a condition that fails would leave there, so the page also shows
 * a Section with such a child.
 */
function Lists() {
  // Comes from the theme and not from local state, unlike the switches below.
  const { appearance, setAppearance } = useAppearance();
  // Two switches share this value in opposite senses. "Haptics" shows its negation and negates
  // what it stores, so turning one on turns the other off: at first "Follow answers" is on and
  // "Haptics" is off.
  const [isOn, setOn] = useState(true);
  return (
    <ScrollView contentContainerClassName="pt-3 pb-10">
      <Section title="App">
        <AppearanceRow value={appearance} onChange={setAppearance} />
        <Row label="Language" value="English" href="/" />
        <Row label="Answer language, which has a long name" value="Português do Brasil (automatic)" href="/" />
        {null}
        <Row label="Version" value="1.0.0" />
      </Section>
      <Section title="Chat">
        <SwitchRow
          label="Follow answers"
          description="Scroll along while an answer arrives."
          value={isOn}
          onValueChange={setOn}
        />
        <SwitchRow label="Haptics" value={!isOn} onValueChange={(value) => setOn(!value)} />
        <SwitchRow label="Not now" value disabled onValueChange={setOn} />
      </Section>
      <Section>
        <Row label="Delete account" tone="destructive" onPress={() => undefined} />
      </Section>
    </ScrollView>
  );
}

/**
 * Stacks the states in one column, hence the pt-0 on each. The empty state appears twice, once
 * with an icon and a title and once with the description alone.
 */
function ListStates() {
  // Makes a retry visible: the error stays, but the number in its message goes from 0 to 1 and so
  // on.
  const [tries, setTries] = useState(0);
  return (
    <View className="flex-1">
      <ListLoading className="pt-0" />
      <ListEmpty
        icon={Inbox}
        title="Nothing here yet"
        description="What you share shows up in this list."
        className="pt-0"
      />
      <ListEmpty description="No chats match." className="pt-0" />
      <ListError
        message={`Unable to load your chats. (${tries})`}
        onRetry={() => setTries(tries + 1)}
        className="pt-0"
      />
    </View>
  );
}

function Layers() {
  // A single name for the open layer, undefined when there is none, so two dialogs or sheets can't
  // be open at once. The sheets' sizes double as their names.
  const [open, setOpen] = useState<"confirm" | "delete" | "prompt" | BottomSheetProps["size"]>();
  // The hold menu is apart from the other layers because it needs the place of the press and not
  // just a name. Null means closed.
  const [anchor, setAnchor] = useState<HoldMenuAnchor | null>(null);
  // Shows that a callback ran: the menu's rows and the rename prompt write to it, and the area to
  // hold displays it.
  const [last, setLast] = useState("nothing yet");
  // Both confirming and cancelling end here, so the dialogs delete nothing and log nobody out.
  const close = () => setOpen(undefined);
  // The label is also the row's key, so two rows of the menu must not share one. The extra fields
  // are spread last and therefore win over the defaults, onPress included.
  const row = (label: string, icon: HoldMenuRow["icon"], more?: Partial<HoldMenuRow>): HoldMenuRow => ({
    key: label,
    label,
    icon,
    // Leaves the anchor alone: the menu is closed through its onClose, and "Share" passes
    // keepOpen.
    onPress: () => setLast(label),
    ...more,
  });
  // "Half" and "full" are one BottomSheet whose size follows the open layer, and which has the
  // size "half" while it is closed. The "content" sheet is a separate one with its own label.
  return (
    <Page>
      {(["confirm", "delete", "prompt", "content", "half", "full"] as const).map((layer) => (
        <Button key={layer} label={`Open ${layer}`} variant="secondary" onPress={() => setOpen(layer)} />
      ))}
      <Pressable
        role="button"
        className="h-40 items-center justify-center rounded-xl bg-muted active:bg-accent"
        {...longPressable({ onHold: (event) => setAnchor(readLongPress(event)) })}
      >
        <Text variant="subhead" tone="muted">
          Hold for a menu; last: {last}
        </Text>
      </Pressable>

      <ConfirmDialog
        visible={open === "confirm"}
        title="Log out?"
        confirmLabel="Log out"
        onConfirm={close}
        onCancel={close}
      />
      <ConfirmDialog
        visible={open === "delete"}
        title="Delete chat?"
        message="“Tides and the moon” will be deleted permanently."
        confirmLabel="Delete"
        destructive
        onConfirm={close}
        onCancel={close}
      />
      <PromptDialog
        visible={open === "prompt"}
        title="Rename chat"
        initialValue="Tides and the moon"
        placeholder="Chat title"
        confirmLabel="Rename"
        onConfirm={(text) => {
          // React batches this with the closing, so the new text and the closed dialog arrive in
          // one render.
          setLast(text);
          close();
        }}
        onCancel={close}
      />
      <BottomSheet isOpen={open === "content"} onClose={close} size="content" label="Log in">
        <View className="gap-4 px-5 pt-2 pb-4">
          <Text variant="title-2" weight="semibold" tone="default">
            Welcome back
          </Text>
          <TextField label="Email" placeholder="you@example.com" />
          <Button label="Log in" onPress={close} />
        </View>
      </BottomSheet>
      <BottomSheet isOpen={open === "half" || open === "full"} onClose={close} size={open === "full" ? "full" : "half"}>
        <SheetScrollView label="Sheet" contentContainerClassName="px-5 pb-safe-offset-4">
          <Text variant="prose" tone="default">
            {PASSAGE.repeat(20)}
          </Text>
        </SheetScrollView>
      </BottomSheet>
      <HoldMenu
        anchor={anchor}
        onClose={() => setAnchor(null)}
        rows={[
          row("Pin", "pin"),
          row("Rename", "edit"),
          row("Move to folder", "move"),
          row("Share", "share", { keepOpen: true }),
          row("Delete", "delete", { destructive: true }),
        ]}
      />
    </Page>
  );
}

/**
 * The upper part shows the moving effects, with the sliding window set to follow permanently. The
 * lower part lays both scrims over a passage, since a fade is visible only against something
 * beneath it. The composer's scrim lets touches through, and the button comes after it so that it
 * is drawn on top.
 */
function Effects() {
  // Each press adds a line. Once the lines are higher than the window's default of 160, the window
  // scrolls to its end and the upper edge starts to fade.
  const [lines, setLines] = useState(3);
  // DotMatrix takes a colour as a prop and not a class, so the theme's colour is read here.
  const tint = useThemeColor("foreground");
  return (
    <View className="flex-1">
      <View className="gap-6 px-5 pt-3">
        <View className="flex-row items-center gap-2">
          <DotMatrix tint={tint} />
          <ShimmerText variant="body">Thinking about it</ShimmerText>
        </View>
        <DotMatrix tint={tint} size={56} />
        <ShimmerText variant="title-2" weight="semibold">
          A wide line that shimmers
        </ShimmerText>
        <SlidingWindow follow>
          {Array.from({ length: lines }, (_, line) => (
            <Text key={line} variant="subhead" tone="muted">
              {line + 1}. {PASSAGE.slice(0, 40)}
            </Text>
          ))}
        </SlidingWindow>
        <Button label="Another line" icon={Search} size="sm" onPress={() => setLines(lines + 1)} />
      </View>
      <View className="mt-6 flex-1 overflow-hidden">
        <Text variant="prose" tone="default" className="px-5">
          {PASSAGE.repeat(8)}
        </Text>
        <HeaderScrim height={40} />
        <View className="absolute inset-x-0 bottom-0 h-24" pointerEvents="none">
          <ComposerScrim />
        </View>
        <View className="absolute right-5 bottom-5">
          <IconButton icon={Trash} label="Delete" variant="secondary" />
        </View>
      </View>
    </View>
  );
}
