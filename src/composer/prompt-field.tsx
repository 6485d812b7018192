import { useLayoutEffect, useEffect, useRef } from "react";
import { PixelRatio, useWindowDimensions, type TextInput as NativeTextInput } from "react-native";

import { registerComposerFocus } from "@/chat/composer/composer-focus";
import { FIELD_PADDING_VERTICAL, maxFieldLines } from "@/chat/composer/composer-layout";
import { useComposerLayout, useEditingId } from "@/chat/store/chat-provider";
import { Text, TextInput } from "@/design/text/text";
import { COMPOSER } from "@/design/theme/chat-sizes";
import { useText } from "@/i18n";
import { moveFocus } from "@/platform/interaction/move-focus";

import { useIsDictating } from "./dictation/use-voice-input";
import { fieldLimit } from "./prompt-limit";
import { usePrompt } from "./use-prompt";

/** An invisible line of text, to measure how high a line of the field is at the user's font size. */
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

/** The field for the prompt. It grows with its text up to a limit, then scrolls. */
export function PromptField() {
  const t = useText();
  const { input, type } = usePrompt();
  const maxLines = useComposerLayout(({ metrics }) => maxFieldLines(metrics));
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
    // Editing a sent prompt also ends dictation, but then the focus belongs to the editor.
    if (wasDictating.current && !isDictating && !isEditing) moveFocus(field.current);
    wasDictating.current = isDictating;
  }, [isDictating, isEditing]);

  // Measured before it is painted: otherwise a text that has just wrapped would show beside the buttons for a moment.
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
        // A border instead of padding: in browsers scrolled text is visible in the padding.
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
      onChangeText={(text) => type(text, field.current)}
      placeholder={t("composer.placeholder")}
      onLayout={({ nativeEvent }) => reportField({ height: nativeEvent.layout.height, length: input.length })}
    />
  );
}
