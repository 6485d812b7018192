import { readPageDownload } from "./page-downloads";

const data = "data:text/csv;charset=utf-8;base64,QQ==";

test.each([
  ["scores.csv", "scores.csv"],
  ["../../shared_prefs/Mes données.csv", "_.._shared_prefs_Mes_données.csv"],
  ["..", "file"],
  ["", "file"],
  [`${"x".repeat(300)}.csv`, `${"x".repeat(96)}.csv`],
])("a page's file %j is kept as %j", (name, safe) =>
  expect(readPageDownload(JSON.stringify({ name, data }))).toEqual({ name: safe, base64: "QQ==" }),
);

test.each(["", "null", "1", "{}", '{"data":"https://evil.test"}', '{"data":"data:text/csv,a"}'])(
  "%j is no file",
  (message) => expect(readPageDownload(message)).toBeUndefined(),
);
