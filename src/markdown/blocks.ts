import type { Block } from "./document";
import { BlockReader } from "./reading/block-reader";
import { createLineFeed } from "./reading/line-feed";
import { createParagraphReader } from "./reading/long-paragraphs";
import { readBlocks } from "./reading/read-blocks";
import { addHalfLine } from "./reading/unfinished";

export type BlockParser = (markdown: string, isStreaming: boolean) => readonly Block[];

const followLines = () =>
  createLineFeed({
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
    if (isStreaming) addHalfLine(end, rest);
    else if (rest) end.addLine(rest);
    return readBlocks(end.root, isStreaming, { targets: end.targets, joinsLines, readParagraph });
  };
}
