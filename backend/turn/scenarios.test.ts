/*
 * Checks the keyword table of the README against the real matching rules, so that the two can't
 * drift apart.
 */
import assert from "node:assert/strict";
import { readFileSync } from "node:fs";
import { test } from "node:test";

import { chooseScenario } from "./scenarios.ts";

test("the keywords and examples in the README choose their answers", () => {
  const readme = readFileSync(new URL("../README.md", import.meta.url), "utf8");
  const [, table = ""] = /^## Choosing an answer$([^]*?)^## /m.exec(readme) ?? [];
  const rows = [...table.matchAll(/^\| ([a-z].*?) +\| (.*) \|$/gm)];
  // Without this, a changed heading or table format would leave no rows, and the loop would pass
  // without checking anything.
  assert.ok(rows.length > 10);
  for (const [, keywords = "", text = ""] of rows) {
    const chosen = keywords.split(", ").map((keyword) => chooseScenario(keyword).keyword);
    assert.ok(keywords === "plain" || !chosen.includes("plain"), keywords);
    for (const [, example = ""] of text.matchAll(/"(.*?)"/g)) {
      assert.ok(chosen.includes(chooseScenario(example).keyword), example);
    }
  }
});
