/*
 * Splits joined text wherever no joiner forbids a break, and compares the pieces with the expected
 * words.
 */
import { joinWords } from "./whole-words";

/** Shows where a line may still break. */
const piecesOf = (text: string) => joinWords(text).split(/(?<!\uFEFF)(?=[^\uFEFF])/);

// Chinese and Latin texts get no joiners, so they fall into single letters.
test.each([
  ["한곳에서 만나요", ["한곳에서", " ", "만나요"]],
  ["リサーチを始める", ["リサーチを", "始める"]],
  ["すべてを一か所で。", ["すべてを", "一か", "所で", "。"]],
  ["お支払い方法と画像モデル", ["お支払い", "方法と", "画像", "モデル"]],
  ["图片和视频", [..."图片和视频"]],
  ["Hello", [..."Hello"]],
])("%s breaks only between its words", (text, pieces) => {
  expect(piecesOf(text).map((piece) => piece.replaceAll("\uFEFF", ""))).toEqual(pieces);
});
