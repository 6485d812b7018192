import type { Block } from "./document";
import { BlockReader } from "./reading/block-reader";
import { createParagraphReader } from "./reading/long-paragraphs";
import { readBlocks } from "./reading/read-blocks";
import { addHalfLine } from "./reading/unfinished";

export type BlockParser = (markdown: string, isStreaming: boolean) => readonly Block[];

/**
 * Reads a text that grows, as a streamed answer does. Every line is read once; only the one that is arriving and what
 * it may still change is read again.
 */
export function createBlockParser(): BlockParser {
  const readParagraph = createParagraphReader();
  let reader = new BlockReader();
  let source = "";

  return (markdown, isStreaming) => {
    // The targets of links may stand below them.
    if (markdown.slice(0, source.length) !== source || (!isStreaming && reader.targets.size > 0)) {
      reader = new BlockReader();
      source = "";
    }
    const lines = markdown.slice(source.length).split("\n");
    const last = lines.pop() ?? "";
    for (const line of lines) reader.addLine(line);
    source = markdown.slice(0, markdown.length - last.length);
    const end = reader.branch();
    if (isStreaming) addHalfLine(end, last);
    else if (last) end.addLine(last);
    return readBlocks(end.root, isStreaming, { targets: end.targets, readParagraph });
  };
}
