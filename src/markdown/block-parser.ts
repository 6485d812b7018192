import type { Block } from "./document";
import { BlockReader } from "./parser/block-reader";
import { createIncrementalReader } from "./parser/incremental-lines";
import { createParagraphReader, createTextReader } from "./parser/long-paragraphs";
import { addPartialLine } from "./parser/partial-line";
import { readBlocks } from "./parser/read-blocks";

/** With `isCut`, the text may end in the middle of a style or link, which is shown as if it were closed there. */
export type BlockParser = (markdown: string, isStreaming: boolean, isCut?: boolean) => readonly Block[];

const createLineReader = () =>
  createIncrementalReader({
    create: () => new BlockReader(),
    fork: (reader) => reader.fork(),
    addLine: (reader, line) => reader.addLine(line),
  });

const createTextReaders = () => ({
  readParagraph: createParagraphReader(),
  readText: createTextReader(),
  readHtmlText: createTextReader(),
});

type ParserOptions = {
  /** Joins the lines of a paragraph, as files expect it. Answers keep their line breaks. */
  joinsLines?: boolean;
};

/**
 * Parses a text that may grow, as a streamed answer does. Each update reads only the new lines and the blocks that they
 * can still change.
 */
export function createBlockParser({ joinsLines = false }: ParserOptions = {}): BlockParser {
  let textReaders = createTextReaders();
  let readLines = createLineReader();

  return (markdown, isStreaming, isCut = false) => {
    let { state: reader, lastLine } = readLines(markdown);
    if (!isStreaming && reader.targets.size > 0) {
      // A link definition may follow the links that use it, so read them again with all definitions.
      textReaders = createTextReaders();
      readLines = createLineReader();
      ({ state: reader, lastLine } = readLines(markdown));
    }
    if (isStreaming) addPartialLine(reader, lastLine);
    else if (lastLine) reader.addLine(lastLine);
    const context = { targets: reader.targets, joinsLines, isCut, ...textReaders };
    return readBlocks(reader.root, isStreaming || isCut, context);
  };
}
