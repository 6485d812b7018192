/*
 * Turns a turn of the conversation into a sequence of answer parts, one generator for each kind of
 * answer. Parts come out in the order in which a reader should meet them: reasoning, progress or
 * tool results first, the text that builds on them last. The wording comes from everydayText and
 * the examples, while the generators add what depends on the request, such as file names, the
 * subject or the origin. None of them reads the state that a turn carries.
 */
import type { ThreadRequest } from "../../src/api/generated/types.gen.ts";
import type { State } from "../state.ts";
import { everydayText } from "../texts/everyday.ts";
import * as examples from "../texts/examples.ts";
import type { AnswerPart } from "./parts.ts";
import { titleOf } from "./thread.ts";

/** What an answer depends on. */
export type Turn = { request: ThreadRequest; prompt: string; origin: string; state: State };

export const text = (content: string): AnswerPart => ({ type: "text", text: content });

export function* everydayAnswer({ prompt, request: { attachments } }: Turn): Generator<AnswerPart> {
  // Without attachments this is an empty string, and the && below then adds no opening sentence.
  // Only the file names are used, not the contents.
  const names = attachments.map(({ fileName }) => `**${fileName}**`).join(", ");
  yield text((names && `I have looked at ${names}.\n\n`) + everydayText(prompt));
}

/** Cites a source after each of the first paragraphs. */
function withCitations(answer: string): string {
  let count = 0;
  // With the m flag, ^ and $ work line by line, so this finds the final full stop of lines that
  // begin with a capital letter; list items, tables and bold openings are passed over. "It works."
  // becomes "It works [citation: 1]." The limit is 4 because sourcesOn supplies four sources.
  return answer.replace(/(?<=^[A-Z][^\n]*)\.$/gm, (end) => (++count <= 4 ? ` [citation: ${count}]${end}` : end));
}

export function* sourced({ prompt }: Turn): Generator<AnswerPart> {
  // Takes the request for a search out of the prompt, so that "search the web for green tea"
  // leaves only the tea to name the subject.
  const subject = titleOf(prompt.replace(/\b(please )?search the web( for| about)?\b|\bwith sources\b/gi, ""));
  // A keyword alone, such as "sources", names no subject: it gets the example too.
  const isKnown = /heat pump/i.test(prompt) || prompt.length < 12;
  // Both lists have four entries, which the assertions below rely on.
  const [first, second, third, fourth] = isKnown ? examples.SOURCES : examples.sourcesOn(subject);
  if (isKnown) yield { type: "reasoning", text: examples.SEARCH_REASONING };
  yield {
    type: "progress",
    name: "Web search",
    icon: "GLOBE",
    steps: [
      { id: "search-1", name: "Searching the web", icon: "GLOBE", tags: [subject], values: [first!, second!] },
      { id: "search-2", name: "Searching the web", icon: "GLOBE", tags: [`${subject} compared`], values: [third!] },
      { id: "read-1", name: "Reading sources", icon: "GLOBE", values: [fourth!] },
    ],
  };
  yield text(isKnown ? examples.SOURCED_TEXT : withCitations(everydayText(prompt)));
}

export function* pictures({ request, prompt, origin }: Turn): Generator<AnswerPart> {
  // More than one means two, even for "several".
  const names = /\b(two|pair|several|some|images|pictures)\b/i.test(prompt) ? ["dusk", "noon"] : ["dawn"];
  const images = names.map((name) => ({ url: `${origin}/content/pictures/${name}.png`, width: 800, height: 600 }));
  // The const assertion keeps "tool" a literal type, so the spread parts still fit AnswerPart.
  // Input and result go out as two parts under the same name, with the progress in between.
  const tool = { type: "tool", name: "image_generation_tool" } as const;
  yield { ...tool, input: { prompt, aspectRatio: "4:3" } };
  yield {
    type: "progress",
    name: "Image",
    icon: "IMAGE",
    steps: [
      {
        id: "plan",
        name: "Planning the image",
        icon: "IMAGE",
        tags: ["Layered hills in the haze, low sun, soft colours"],
      },
      {
        id: "draw",
        name: "Generating image",
        icon: "IMAGE",
        values: [{ type: "TEXT", value: request.metadata.preferredImageModel ?? "google/nano-banana-2" }],
      },
    ],
  };
  yield { ...tool, content: JSON.stringify({ formattedImages: images }) };
  const markdown = images.map(({ url }) => `![Hills in the haze under a low sun](${url})`).join("\n");
  yield text(`${markdown}\n\nI kept the colours soft and left room at the top, in case you want to put a title there.`);
}

export function* craft({ prompt }: Turn): Generator<AnswerPart> {
  // The first match decides: "code for a react app" gets the script, not the app.
  if (/\b(diagram|flow ?chart|mermaid)\b/i.test(prompt)) yield text(examples.DIAGRAM_CRAFT);
  else if (/\b(script|code)\b/i.test(prompt)) yield text(examples.CODE_CRAFT);
  else if (/\b(app|react|calculator)\b/i.test(prompt)) yield text(examples.APP_CRAFT);
  else yield text(examples.PAGE_CRAFT);
}

export function* products({ origin }: Turn): Generator<AnswerPart> {
  const usageInstructions = "Link the products that you recommend.";
  // The result goes out before the text, whose links point to products in it. Its content is a
  // JSON string, not an object.
  yield {
    type: "tool",
    name: "product_search_tool",
    content: JSON.stringify({ isSuccess: true, usageInstructions, products: examples.productsOf(origin) }),
  };
  yield text(examples.PRODUCTS_TEXT);
}

export function* services(): Generator<AnswerPart> {
  const usageInstructions = "Link the services that you recommend.";
  yield {
    type: "tool",
    name: "service_search_tool",
    content: JSON.stringify({ isSuccess: true, usageInstructions, options: examples.SERVICES }),
  };
  yield text(examples.SERVICES_TEXT);
}
