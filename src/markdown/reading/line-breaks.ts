/** Sources are wrapped at some 70 columns or more. The lines of poems and addresses are shorter. */
const SHORTEST_WRAPPED = 55;
/** Letters that take two columns. */
const WIDE = /[\u1100-\u11ff\u2e80-\ua4cf\uac00-\ud7ff\uf900-\ufaff\uff00-\uff60]/g;
const END_OF_SENTENCE = /[.!?:;…。！？：；]["'”’)»]*$/;
const WITHIN_SENTENCE = /^[\p{Ll}\p{Lo}]/u;

/**
 * Whether a line ends only because its source had no more room, so that the text goes on behind it. What tells is known
 * once the next line has begun: while an answer arrives, no line moves later on.
 */
export function isWrapped(line: string, next: string, isWrappedAbove: boolean): boolean {
  const columns = line.length + (line.match(WIDE)?.length ?? 0);
  if (columns < SHORTEST_WRAPPED) return false;
  return isWrappedAbove || (WITHIN_SENTENCE.test(next) && !END_OF_SENTENCE.test(line));
}
