const { writeSync } = require("node:fs");

const { measureStreamReader } = require("@/api/chats/stream-reader.bench");
const { measurePartBuffer } = require("@/chat/parts/part-buffer.bench");

const print = (what, ratio, figures) =>
  writeSync(1, `${what.padEnd(82)} ${ratio.toFixed(2).padStart(6)}   ${figures}\n`);

test("measures", () => {
  const { readerFramesPerSecond, parseFramesPerSecond } = measureStreamReader();
  const thousands = (count) => `${(Math.round(count / 1000) * 1000).toLocaleString("en")} frames/s`;
  print(
    "Frames that the stream reader handles, against JSON.parse alone",
    readerFramesPerSecond / parseFramesPerSecond,
    `${thousands(readerFramesPerSecond)}, ${thousands(parseFramesPerSecond)}`,
  );
  for (const [kind, { short, long, ratio }] of Object.entries(measurePartBuffer())) {
    const name = { text: "an answer", craft: "a craft" }[kind];
    print(
      `A delta of ${name} of 200,000 characters, against 2,000`,
      ratio,
      `${long.toFixed(1)} µs, ${short.toFixed(1)} µs`,
    );
  }
}, 120_000);
