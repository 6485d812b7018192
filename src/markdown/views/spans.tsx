/*
 * Turns the spans of a text into nested React nodes. The list is walked span by span: formulas
 * become their own component, and spans that hold other spans lead back into the same walk.
 * Punctuation that touches a formula is handed to the formula and cut from its neighbour, and both
 * steps use the same function so that no character is lost or shown twice. The context travels
 * down as an argument rather than through a hook.
 */
import { Image } from "expo-image";
import { Fragment, type ReactNode } from "react";
import { Text } from "react-native";

import { findCitation, isCitation, spokenCitation } from "../citations";
import { plainText, type Span, type SpanStyle } from "../document";
import { toSubscript, toSuperscript } from "../formulas/formula-symbols";
import { InlineFormula } from "./formula";
import type { MarkdownContext } from "./markdown-context";
import { Script } from "./script";
import { loadMedia, useTextMedia } from "./text-media";

/**
 * The record must name each remaining style, so a new one doesn't compile until it has classes
 * here.
 */
const STYLES: Record<Exclude<SpanStyle, "superscript" | "subscript">, string> = {
  strong: "font-medium",
  // The last italic letter would overlap the next character.
  emphasis: "italic pr-0.5",
  strike: "line-through text-muted-foreground",
  underline: "underline",
  highlight: "bg-accent text-foreground",
};

/** Uses superscript and subscript characters where they exist, since they can be selected with the text. */
function drawScript(spans: readonly Span[], isRaised: boolean, context: MarkdownContext): ReactNode {
  // Characters come from the plain text, so styles and links inside are dropped when they are
  // used. The fallback draws the spans themselves and keeps both.
  const characters = (isRaised ? toSuperscript : toSubscript)(plainText(spans).trim());
  return (
    characters ?? (
      <Script isRaised={isRaised} context={context}>
        {drawSpans(spans, context)}
      </Script>
    )
  );
}

/** An image within a line of text. */
function InlineImage({ url, label, size }: { url: string; label: string; size: number }) {
  const media = useTextMedia(url);
  if (!media) return null;
  // The picture is a square as high as a line. Until it may load, its host stands in the text, and
  // a press on it loads the picture.
  if (media.mayLoad) {
    return <Image source={media.url} accessibilityLabel={label} style={{ width: size, height: size }} />;
  }
  // Not a button: within a text, Android's screen reader can only reach links.
  return (
    <Text role="link" className="bg-muted text-muted-foreground" onPress={() => loadMedia(media)}>
      {media.host}
    </Text>
  );
}

function drawSpan(span: Exclude<Span, { kind: "formula" }>, context: MarkdownContext): ReactNode {
  switch (span.kind) {
    case "text":
      return span.text;
    case "fading":
      // The age is an index into the pair of classes: 0 for the latest text, 1 for the text before
      // it.
      return <Text className={context.tone.fading[span.age]}>{span.text}</Text>;
    case "code":
      return (
        <Text className={`rounded-[5px] bg-muted px-[5px] py-px font-mono text-foreground ${context.measures.code}`}>
          {span.text}
        </Text>
      );
    case "image":
      return <InlineImage url={span.url} label={span.label} size={context.measures.lineHeight} />;
    case "link":
      // A citation that isn't in the list has nothing to open, so its content is drawn as ordinary
      // text.
      if (isCitation(span.url) && !findCitation(span.url, context.citations)) return drawSpans(span.spans, context);
      return (
        <Text
          role="link"
          aria-label={spokenCitation(span.url, plainText(span.spans), context.citations)}
          className={isCitation(span.url) ? "text-info web:py-1" : "text-info underline"}
          onPress={() => context.openLink(span.url)}
        >
          {drawSpans(span.spans, context)}
        </Text>
      );
    case "superscript":
      return drawScript(span.spans, true, context);
    case "subscript":
      return drawScript(span.spans, false, context);
    default:
      return <Text className={STYLES[span.kind]}>{drawSpans(span.spans, context)}</Text>;
  }
}

const OPENING_PUNCTUATION = /[([{“‘«„]+$/;
/**
 * Shares no character with the opening set. A text between two formulas can therefore give to both
 * without overlap.
 */
const CLOSING_PUNCTUATION = /^[.,:;!?…)\]}"'”’»]+/;

/** The punctuation right before and after a formula, which is drawn with it. */
function punctuationBeside(spans: readonly Span[], index: number): { before: string; after: string } {
  // Only a direct neighbour in the same list counts. Punctuation inside a link or a styled span
  // stays there.
  const punctuation = (neighbour: Span | undefined, pattern: RegExp) =>
    neighbour?.kind === "text" || neighbour?.kind === "fading" ? (pattern.exec(neighbour.text)?.[0] ?? "") : "";
  if (spans[index]?.kind !== "formula") return { before: "", after: "" };
  return {
    before: punctuation(spans[index - 1], OPENING_PUNCTUATION),
    after: punctuation(spans[index + 1], CLOSING_PUNCTUATION),
  };
}

function withoutFormulaPunctuation<Held extends Span>(span: Held, index: number, spans: readonly Span[]): Held {
  if (span.kind !== "text" && span.kind !== "fading") return span;
  // Looks from the text's side: the formula before it took its start, the one after it its end.
  // Between two formulas, ", and (" gives up one character on each side and keeps " and ". At the
  // ends of the list the missing neighbour counts as no formula, so nothing is cut.
  const start = punctuationBeside(spans, index - 1).after.length;
  const end = span.text.length - punctuationBeside(spans, index + 1).before.length;
  return start === 0 && end === span.text.length ? span : { ...span, text: span.text.slice(start, end) };
}

export function drawSpans(spans: readonly Span[], context: MarkdownContext): ReactNode {
  return spans.map((span, index) => (
    <Fragment key={index}>
      {span.kind === "formula" ? (
        <InlineFormula {...span} {...punctuationBeside(spans, index)} context={context} />
      ) : (
        drawSpan(withoutFormulaPunctuation(span, index, spans), context)
      )}
    </Fragment>
  ));
}
