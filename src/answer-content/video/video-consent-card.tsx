/*
 * Shows a proposed video with its editable prompt, duration, aspect ratio and sound, and sends the
 * user's answer. The outer component decides which state to display and handles a declined
 * proposal itself; the inner one draws the form for the other states. Choices are kept under the
 * proposal's ircid, and the cost is worked out from them on every render. An answer goes out
 * through `sendVideoConsent`, and its outcome comes back as a new `state` prop or as a failure
 * text, not as a result of the call.
 */
import Check from "lucide-react-native/icons/check";
import Clock from "lucide-react-native/icons/clock";
import Loader from "lucide-react-native/icons/loader";
import Proportions from "lucide-react-native/icons/proportions";
import Volume from "lucide-react-native/icons/volume-2";
import Zap from "lucide-react-native/icons/zap";
import { useEffect, useState } from "react";
import { View } from "react-native";
import Animated, { FadeIn } from "react-native-reanimated";

import type { VideoConsent } from "@/chat/parts/message-part";
import { useChatSession } from "@/chat/store/chat-provider";
import { useRowState } from "@/chat/store/row-states";
import { sendVideoConsent, useVideoConsentFailure } from "@/chat/turn/video-consents";
import { Button } from "@/design/controls/button";
import { TextField } from "@/design/controls/text-field";
import { cn } from "@/design/text/cn";
import { Icon, type IconGlyph } from "@/design/text/icon";
import { CHROME_MAX_FONT_SIZE_MULTIPLIER, Text } from "@/design/text/text";
import { useLocalized, useText } from "@/i18n";
import { formatDuration } from "@/i18n/numbers";
import { announce } from "@/platform/interaction/announce";
import { hapticSelect } from "@/utils/haptics";

import { OptionChips, OptionPill, Pill } from "./pills";
import {
  costOf,
  formatTimeLeft,
  isPromptLongEnough,
  MIN_PROMPT_LENGTH,
  proposedChoices,
  useTimeLeft,
} from "./proposal";

export type VideoConsentCardProps = {
  consent: VideoConsent;
  /** Undefined while the card closes: it looks as before until it has gone. */
  state?: "asked" | "accepted" | "declining" | "declined" | "timedOut";
};

/** Asks before a video is made: what it shows, how long it is, its shape and its sound. */
export function VideoConsentCard({ consent, state }: VideoConsentCardProps) {
  const t = useText();
  // The last state that was defined. When `state` goes from "accepted" to undefined, this stays
  // "accepted", so the closing card doesn't jump back to the form.
  const [shown, setShown] = useState(state ?? "asked");
  // Set during render, so React renders again with the new state before it draws the old one. The
  // comparison is needed: without it, each render would cause another.
  if (state && state !== shown) setShown(state);
  if (shown === "declined") {
    return (
      <Animated.View entering={FadeIn.duration(160)} className="py-1">
        <Text variant="subhead" tone="muted">
          {t("composer.video.cancelled")}
        </Text>
      </Animated.View>
    );
  }
  // "declined" has returned above, which narrows `shown` to the states that `Proposal` takes. The
  // form's hooks live in that component, so the early return doesn't change the order of hooks
  // here.
  return <Proposal consent={consent} state={shown} />;
}

type ProposalProps = { consent: VideoConsent; state: "asked" | "accepted" | "declining" | "timedOut" };

function Proposal({ consent, state }: ProposalProps) {
  const t = useText();
  const writeDuration = useLocalized(formatDuration);
  const chat = useChatSession();
  const { ircid, timeout, timestamp, durations, aspectRatios, supportsAudio } = consent;
  // The ircid in the key keeps the choices of several proposals apart.
  const [choices, setChoices] = useRowState(`video choices ${ircid}`, proposedChoices(consent));
  const failure = useVideoConsentFailure(ircid);
  // One value for both pills, so at most one list of options is open.
  const [openPill, setOpenPill] = useState<"duration" | "aspectRatio">();
  // True for "accepted", "declining" and "timedOut". It locks the controls and hides the
  // countdown, the open list and the error texts.
  const isDisabled = state !== "asked";
  // Read out by screen readers, since the server waits for the reply only for a short time.
  useEffect(() => {
    // Announces again when the card returns to "asked", as it does after a failed reply.
    if (!isDisabled) announce(t("composer.video.title"));
  }, [isDisabled, t]);
  // The deadline in milliseconds: a timeout of 60000 ends one minute after the timestamp. A
  // timeout of 0 means that there is no deadline to show, and an answered proposal needs no
  // countdown.
  const timeLeft = useTimeLeft(timestamp + timeout, timeout > 0 && !isDisabled);

  const { prompt, duration, aspectRatio, hasSound } = choices;
  // Blocks only the button that generates; a prompt that is too short can still be cancelled.
  const isTooShort = !isPromptLongEnough(prompt);
  const cost = costOf(consent, choices);

  // Pressing the open pill closes it; pressing the other one switches to its list.
  const toggle = (pill: typeof openPill) => setOpenPill(openPill === pill ? undefined : pill);

  // Puts one choice over the current ones, so the prompt and the other options are kept, and
  // closes the list. The duration chips return written text such as "8s", so their caller first
  // finds the seconds that are written that way.
  function choose(choice: Partial<typeof choices>) {
    setChoices({ ...choices, ...choice });
    setOpenPill(undefined);
  }

  // Used by both buttons. A refusal carries the choices too, and only `isWanted` tells the two
  // apart.
  function reply(isWanted: boolean) {
    hapticSelect();
    // An open list is merely hidden while the card is disabled. Without this it would appear again
    // when a failed reply brings the card back to "asked".
    setOpenPill(undefined);
    // Not awaited, since a failure is shown through `useVideoConsentFailure`. `editedPrompt` is
    // sent only if the text differs from the proposed one, and even an added space counts as a
    // difference.
    void sendVideoConsent(
      chat,
      {
        aspectRatio,
        duration,
        ircid,
        shouldGenerateAudio: hasSound,
        ...(prompt !== consent.prompt && { editedPrompt: prompt }),
      },
      isWanted,
    );
  }

  return (
    <Animated.View entering={FadeIn.duration(200)} className="my-2 gap-3 rounded-2xl border border-border bg-card p-4">
      <View className="flex-row items-center gap-3">
        <Text role="heading" variant="callout" weight="semibold" tone="default" className="flex-1">
          {t("composer.video.title")}
        </Text>
        {timeout > 0 && !isDisabled && (
          <Figure icon={Clock} label={t("composer.video.timeLeft")} text={formatTimeLeft(timeLeft)} />
        )}
      </View>
      <Text variant="subhead" tone="muted">
        {t("composer.video.promptEnhanced")}
      </Text>
      <TextField
        multiline
        aria-label={t("composer.video.title")}
        value={prompt}
        editable={!isDisabled}
        onChangeText={(next) => setChoices({ ...choices, prompt: next })}
        error={isTooShort && !isDisabled ? t("composer.video.promptTooShort", { count: MIN_PROMPT_LENGTH }) : undefined}
        style={{ maxHeight: 160 }}
        className={isDisabled ? "opacity-60" : undefined}
      />
      <View className="flex-row flex-wrap gap-2">
        <OptionPill
          icon={Clock}
          label={t("composer.video.duration")}
          value={writeDuration(duration)}
          expanded={openPill === "duration"}
          disabled={isDisabled}
          onToggle={() => toggle("duration")}
        />
        <OptionPill
          icon={Proportions}
          label={t("composer.video.aspectRatio")}
          value={aspectRatio}
          expanded={openPill === "aspectRatio"}
          disabled={isDisabled}
          onToggle={() => toggle("aspectRatio")}
        />
        {supportsAudio && (
          <Pill
            role="switch"
            aria-label={t("composer.video.generateAudio")}
            aria-checked={hasSound}
            icon={Volume}
            text={t("composer.video.audio")}
            isHighlighted={hasSound}
            disabled={isDisabled}
            onPress={() => {
              hapticSelect();
              // Doesn't go through `choose`, so a list that is open stays open.
              setChoices({ ...choices, hasSound: !hasSound });
            }}
          />
        )}
      </View>
      {openPill === "duration" && !isDisabled && (
        <OptionChips
          options={durations.map((seconds) => writeDuration(seconds))}
          value={writeDuration(duration)}
          onSelect={(option) => choose({ duration: durations.find((seconds) => writeDuration(seconds) === option) })}
        />
      )}
      {openPill === "aspectRatio" && !isDisabled && (
        <OptionChips
          options={aspectRatios}
          value={aspectRatio}
          onSelect={(option) => choose({ aspectRatio: option })}
        />
      )}
      {failure !== undefined && !isDisabled && (
        <Text variant="subhead" tone="destructive" accessibilityLiveRegion="polite">
          {failure}
        </Text>
      )}
      <View className="flex-row flex-wrap items-center justify-end gap-2">
        {cost > 0 && (
          <Figure icon={Zap} filled label={t("composer.video.cost")} text={String(cost)} className="mr-auto" />
        )}
        <Button
          label={t("common.cancel")}
          variant="ghost"
          size="sm"
          disabled={isDisabled}
          onPress={() => reply(false)}
        />
        {state === "accepted" ? (
          <Button label={t("composer.video.generating")} icon={Loader} size="sm" disabled />
        ) : (
          <Button
            label={t(state === "timedOut" ? "composer.video.timedOut" : "composer.video.generateVideo")}
            icon={Check}
            size="sm"
            disabled={isDisabled || isTooShort}
            onPress={() => reply(true)}
          />
        )}
      </View>
    </Animated.View>
  );
}

type FigureProps = {
  icon: IconGlyph;
  filled?: boolean;
  /** What the icon says, for screen readers. */
  label: string;
  text: string;
  /**
   * Lets the caller place the figure: the cost uses `mr-auto` to stay at the left, away from the
   * buttons.
   */
  className?: string;
};

/** A number that changes while it is on screen: its digits all have the same width. */
function Figure({ icon, filled, label, text, className }: FigureProps) {
  // `accessible` makes the icon and the number one element for screen readers, read for example as
  // "Cost: 48".
  return (
    <View
      accessible
      role="note"
      aria-label={`${label}: ${text}`}
      className={cn("shrink-0 flex-row items-center gap-1", className)}
    >
      <Icon icon={icon} filled={filled} className="size-3.5 text-muted-foreground" />
      <Text
        variant="footnote"
        weight="medium"
        tone="muted"
        maxFontSizeMultiplier={CHROME_MAX_FONT_SIZE_MULTIPLIER}
        style={{ fontVariant: ["tabular-nums"] }}
      >
        {text}
      </Text>
    </View>
  );
}
