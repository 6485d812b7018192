import { useLayoutEffect, useEffect, useRef } from "react";
import { PixelRatio, useWindowDimensions, type TextInput as NativeTextInput } from "react-native";

import { registerComposerFocus } from "@/chat/composer/composer-focus";
import { FIELD_PADDING_VERTICAL, mostLines } from "@/chat/composer/composer-layout";
import { COMPOSER } from "@/chat/composer/composer-sizes";
import { useComposerLayout, useEditingId } from "@/chat/store/chat-provider";
import { Text, TextInput } from "@/design/text/text";
import { useText } from "@/i18n";
import { moveFocus } from "@/platform/interaction/move-focus";

import { useIsDictating } from "./dictation/use-voice-input";
import { fieldLimit } from "./prompt-limit";
import { usePrompt } from "./use-prompt";

/** An unseen line of body text: its height is what a line of the field takes on this device. */
export function FieldLineProbe() {
  const t = useText();
  const { height } = useWindowDimensions();
  const setMetrics = useComposerLayout((layout) => layout.setMetrics);
  useLayoutEffect(() => setMetrics({ windowHeight: height }), [height, setMetrics]);
  return (
    <Text
      variant="body"
      className="pointer-events-none absolute opacity-0"
      numberOfLines={1}
      aria-hidden
      onLayout={({ nativeEvent }) => setMetrics({ line: PixelRatio.roundToNearestPixel(nativeEvent.layout.height) })}
    >
      {t("composer.placeholder")}
    </Text>
  );
}

/** The text of the prompt. It grows with its lines up to a bound and scrolls from there. */
export function PromptField() {
  const t = useText();
  const { input, type } = usePrompt();
  const maxLines = useComposerLayout(({ metrics }) => mostLines(metrics));
  const line = useComposerLayout(({ metrics }) => metrics.line);
  const isExpanded = useComposerLayout((layout) => layout.isExpanded);
  const reportField = useComposerLayout((layout) => layout.reportField);
  const field = useRef<NativeTextInput>(null);

  useEffect(
    () =>
      registerComposerFocus({
        focus: () => field.current?.focus(),
        isFocused: () => field.current?.isFocused() ?? false,
      }),
    [],
  );

  const isDictating = useIsDictating();
  const isEditing = useEditingId() !== null;
  const wasDictating = useRef(false);
  useEffect(() => {
    // The edit of a prompt ends dictation, and has the focus itself.
    if (wasDictating.current && !isDictating && !isEditing) moveFocus(field.current);
    wasDictating.current = isDictating;
  }, [isDictating, isEditing]);

  // Before it is painted, so that a line that has just wrapped never shows beside the buttons.
  useLayoutEffect(() => {
    const height = field.current?.getBoundingClientRect().height;
    if (height) reportField({ height, length: input.length });
  }, [input, isExpanded, reportField]);

  return (
    <TextInput
      ref={field}
      className="web:field-sizing-content web:resize-none"
      style={{
        maxHeight: line * maxLines + 2 * FIELD_PADDING_VERTICAL,
        // No padding: in browsers, text that scrolls would show in it.
        borderColor: "transparent",
        borderTopWidth: FIELD_PADDING_VERTICAL,
        borderBottomWidth: FIELD_PADDING_VERTICAL,
        paddingVertical: 0,
        paddingLeft: isExpanded ? COMPOSER.fieldPadding : 0,
        paddingRight: COMPOSER.fieldPadding,
        textAlignVertical: "center",
      }}
      multiline
      maxLength={fieldLimit(input)}
      value={input}
      onChangeText={type}
      placeholder={t("composer.placeholder")}
      onLayout={({ nativeEvent }) => reportField({ height: nativeEvent.layout.height, length: input.length })}
    />
  );
}
