import type { Block } from "./document";
import { BlockReader } from "./parser/block-reader";
import { createIncrementalReader } from "./parser/incremental-lines";
import { createParagraphReader } from "./parser/long-paragraphs";
import { readBlocks } from "./parser/read-blocks";
import { addPartialLine } from "./parser/partial-line";

export type BlockParser = (markdown: string, isStreaming: boolean) => readonly Block[];

const followLines = () =>
  createIncrementalReader({
    create: () => new BlockReader(),
    branch: (reader) => reader.branch(),
    addLine: (reader, line) => reader.addLine(line),
  });

type ParserOptions = {
  /** Lines within a paragraph go on behind each other, as in files of markdown. Those of answers stay as they are. */
  joinsLines?: boolean;
};

/**
 * Reads a text that grows, as a streamed answer does. Every line is read once; only the one that is arriving and what
 * it may still change is read again.
 */
export function createBlockParser({ joinsLines = false }: ParserOptions = {}): BlockParser {
  let readParagraph = createParagraphReader();
  let follow = followLines();

  return (markdown, isStreaming) => {
    let { end, rest } = follow(markdown);
    if (!isStreaming && end.targets.size > 0) {
      // The targets of links may stand below them.
      readParagraph = createParagraphReader();
      follow = followLines();
      ({ end, rest } = follow(markdown));
    }
    if (isStreaming) addPartialLine(end, rest);
    else if (rest) end.addLine(rest);
    return readBlocks(end.root, isStreaming, { targets: end.targets, joinsLines, readParagraph });
  };
}
