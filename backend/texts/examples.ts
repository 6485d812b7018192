/*
 * Holds the fixed material from which the richer answers are put together: sources, long texts,
 * crafts, products and services. The generators in answers.ts read it and wrap it in progress,
 * tool and text parts. Several pieces belong together without the compiler knowing it: a text
 * cites sources by their position in a list, or repeats the links of the items shown beside it.
 * Change one half of such a pair and the other has to follow. Two of the exports are functions,
 * because their result depends on a subject or on the origin of the server.
 */
import type { ProgressValueRecord } from "../../src/api/generated/types.gen.ts";

/**
 * Narrows the generated union to its link variant, so the entries below are checked against the
 * API type. Should that variant lose its "LINK" tag, this becomes never and the lists stop
 * compiling.
 */
type Source = Extract<ProgressValueRecord, { type: "LINK" }>;

/**
 * The order is fixed by SOURCED_TEXT, whose citations count from 1: the field study is 1, the flow
 * temperature 2, the costs 3 and the renovation steps 4. The sourced generator also takes exactly
 * the first four and asserts that they exist, so the list must not become shorter.
 */
export const SOURCES: readonly Source[] = [
  {
    type: "LINK",
    url: "https://www.example.org/heat-pumps/field-study",
    title: "Heat pumps in old houses: a field study",
    description: "Measurements from 56 homes over two winters.",
  },
  {
    type: "LINK",
    url: "https://energy.example.com/guides/flow-temperature",
    title: "Why the flow temperature matters",
    description: "What the number on the boiler says about your house.",
  },
  {
    type: "LINK",
    url: "https://news.example.net/2026/11/heating-costs-compared",
    title: "Heating costs compared: gas, oil, heat pump",
  },
  {
    type: "LINK",
    url: "https://building.example.edu/renovation/first-steps",
    title: "Which renovation steps pay off first",
    description: "Insulation, windows or heating: an order that works.",
  },
];

/**
 * Paired by index with the four kinds of page in sourcesOn, so both lists need the same length; a
 * fifth kind would get the word "undefined" as its host. The scheme is left out because sourcesOn
 * puts it in front. For the subject "Tea", the first entry gets the title "Tea: a guide".
 */
const SITES = [
  "www.example.org/guide",
  "magazine.example.com/explained",
  "forum.example.net/questions",
  "library.example.edu/notes",
];

/** Pages that could exist on any subject. */
export const sourcesOn = (subject: string): Source[] =>
  ["a guide", "explained", "questions and answers", "notes for beginners"].map((kind, at) => ({
    type: "LINK",
    url: `https://${SITES[at]}`,
    title: `${subject}: ${kind}`,
  }));

/**
 * The numbers in the markers are positions in SOURCES, counted from 1, and one marker may name
 * several, as in [citation: 1, 4]. The spelling is the same as the one withCitations produces.
 */
export const SOURCED_TEXT = `Yes, a heat pump can work well in an old house. What counts is not the age of the house but how warm the water in the radiators has to be.

**What the measurements say**

- In a field study of older homes, heat pumps gave about three units of heat for each unit of electricity [citation: 1].
- Below a flow temperature of 55 °C they work well, and many houses get there by replacing two or three radiators [citation: 2].
- Over a year the running costs were close to those of gas, and lower where the electricity had a heat-pump tariff [citation: 3].

**What to do first**

1. On a cold day, turn the flow temperature down to 55 °C and see whether the rooms stay warm.
2. If they don't, insulate the roof and the cellar ceiling before anything else [citation: 1, 4].
3. Only then ask for quotes, and ask for the calculated heating load with each of them.

So the test costs nothing and takes one cold weekend.`;

/**
 * Speaks of old buildings and flow temperature, so it fits only the heat pump example; sourced
 * leaves it out for other subjects.
 */
export const SEARCH_REASONING = `The question is about old buildings, so averages for new ones don't help. I need measured values, not catalogue values, and something on costs. The flow temperature seems to be the deciding point; let me check that before I answer.`;

/**
 * The craft for prompts that ask for no diagram, script or app. Two clocks in it belong together:
 * the circle grows for half of its 8 second animation and shrinks for the other half, and the
 * label changes every 4000 ms. A change to one length needs the same change in the other. While
 * the circle is paused, the interval keeps running but leaves the label alone.
 */
export const PAGE_CRAFT = `Here is a small page with a breathing exercise. It moves by itself; press the circle to pause.

<craftcontent identifier="breathing-page" type="text/html" title="Breathe with me"><!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width" />
    <title>Breathe with me</title>
    <style>
      body { margin: 0; min-height: 100vh; display: grid; place-items: center; font: 500 20px system-ui; background: #f4f1fb; color: #3b2a63; }
      button { width: 220px; height: 220px; border: 0; border-radius: 50%; color: #fff; font: inherit; background: radial-gradient(circle at 35% 30%, #a78bfa, #6d28d9); animation: breathe 8s ease-in-out infinite; }
      button.paused { animation-play-state: paused; opacity: 0.7; }
      @keyframes breathe { 0%, 100% { transform: scale(0.7); } 50% { transform: scale(1.15); } }
      @media (prefers-color-scheme: dark) { body { background: #17131f; color: #e5dcff; } }
    </style>
  </head>
  <body>
    <main>
      <button id="circle">Breathe in</button>
    </main>
    <script>
      const circle = document.getElementById("circle");
      circle.onclick = () => circle.classList.toggle("paused");
      setInterval(() => {
        if (!circle.classList.contains("paused")) circle.textContent = circle.textContent === "Breathe in" ? "Breathe out" : "Breathe in";
      }, 4000);
    </script>
  </body>
</html></craftcontent>

Four seconds in, four seconds out. Five minutes of it are enough to feel a difference.`;

/**
 * The JSX can stand in a template literal because its braces have no dollar sign in front; one
 * with it would be evaluated here. The starting values give 84 × 1.1 / 3, shown as 30.80 each. An
 * emptied field counts as 0, and the number of people is raised to at least 1, so the division
 * never meets a zero.
 */
export const APP_CRAFT = `This little app splits a bill. Change the numbers and see.

<craftcontent identifier="split-the-bill" type="application/craft.react" title="Split the bill">import { useState } from "react";

export default function SplitTheBill() {
  const [total, setTotal] = useState(84);
  const [people, setPeople] = useState(3);
  const [tip, setTip] = useState(10);
  const each = (total * (1 + tip / 100)) / people;

  const field = (label, value, change, step = 1) => (
    <label style={{ display: "grid", gap: 6 }}>
      {label}
      <input
        type="number"
        min={step}
        step={step}
        value={value}
        onChange={(event) => change(Math.max(0, Number(event.target.value)))}
        style={{ font: "inherit", padding: 12, borderRadius: 12, border: "1px solid #8888" }}
      />
    </label>
  );

  return (
    <main style={{ font: "17px system-ui", display: "grid", gap: 18, maxWidth: 320, margin: "40px auto", padding: 16 }}>
      <h1 style={{ margin: 0 }}>Split the bill</h1>
      {field("Total", total, setTotal)}
      {field("People", people, (count) => setPeople(Math.max(1, count)))}
      {field("Tip in percent", tip, setTip, 5)}
      <output style={{ fontSize: 32, fontWeight: 700, color: "#7C3AED" }}>{each.toFixed(2)} each</output>
    </main>
  );
}</craftcontent>`;

/**
 * Line breaks matter inside the tag, since Mermaid reads one connection from each line. The curly
 * braces draw the sorting centre as a decision, and both of its branches meet again at the post
 * office.
 */
export const DIAGRAM_CRAFT = `This is the way a letter takes from you to the reader.

<craftcontent identifier="letter-road" type="application/craft.mermaid" title="The road of a letter">flowchart TD
  A[You write a letter] --> B[Letter box]
  B --> C{Sorting centre}
  C --> D[Train]
  C --> E[Lorry]
  D --> F[Post office]
  E --> F
  F --> G[The reader]</craftcontent>`;

/**
 * The only craft here with a language attribute. In the script, sorted() finishes listing the
 * folder before the first rename, so new names don't turn up in the loop. The while loop keeps a
 * photo from replacing another: three from one day end as 2026-05-14.jpg, 2026-05-14 (2).jpg and
 * 2026-05-14 (3).jpg. Backticks after the tag are escaped because they would end the literal.
 */
export const CODE_CRAFT = `Here is the script. It renames photos by the day on which they were taken.

<craftcontent identifier="rename-photos" type="application/craft.code" language="python" title="Rename photos by date">from datetime import datetime
from pathlib import Path
import sys


def rename_photos(folder: Path) -> int:
    """Gives every photo a name such as 2026-05-14 (2).jpg and returns how many were renamed."""
    renamed = 0
    for photo in sorted(folder.glob("*.jp*g")):
        day = datetime.fromtimestamp(photo.stat().st_mtime).strftime("%Y-%m-%d")
        target, copy = folder / f"{day}{photo.suffix}", 2
        while target.exists():
            target, copy = folder / f"{day} ({copy}){photo.suffix}", copy + 1
        photo.rename(target)
        renamed += 1
    return renamed


if __name__ == "__main__":
    print(rename_photos(Path(sys.argv[1])), "photos renamed")</craftcontent>

Run it on a copy of the folder first: \`python rename.py ~/Pictures/Copy\`.`;

/**
 * Spreading more last lets a product override the defaults: the first one below replaces the null
 * regular price by 119 and sets on_sale, while the other two keep null and false. Spread first,
 * those values would be reset.
 */
const product = (name: string, price: number, more: object) => ({
  name,
  price,
  currency: "EUR",
  regular_price: null,
  on_sale: false,
  ...more,
});

/**
 * A function rather than a constant because the image addresses start with the origin. It must
 * come without a slash at the end, as the paths bring their own.
 */
export const productsOf = (origin: string) => [
  product("Ridge 30 Backpack", 89, {
    brand: "Northfold",
    merchant: "Trail & Tent",
    description: "30 litres, 940 g, with a rain cover and a pocket for a laptop.",
    regular_price: 119,
    on_sale: true,
    image_url: `${origin}/content/products/ridge.png`,
    click_url: "https://shop.example.com/ridge-30",
  }),
  product("Daymaker 24", 64.5, {
    brand: "Halden",
    merchant: "Out There",
    description: "A light pack for day trips. Opens like a suitcase.",
    image_url: `${origin}/content/products/daymaker.png`,
    click_url: "https://shop.example.com/daymaker-24",
  }),
  product("Old Town Rucksack", 139, {
    brand: null,
    merchant: "Weaver's Yard",
    description: "Waxed canvas and leather, sewn in small numbers.",
    image_url: `${origin}/content/products/old-town.png`,
    click_url: "https://shop.example.com/old-town",
  }),
];

/**
 * Both links repeat the click_url of a product above and have to change with it. "Reduced at the
 * moment" rests on the first product's price of 89 against a regular 119.
 */
export const PRODUCTS_TEXT = `For three days with trains and some walking I would take the [Ridge 30](https://shop.example.com/ridge-30). It is large enough for a jacket and a laptop, small enough for the seat in front of you, and reduced at the moment.

If you mostly do day trips, the [Daymaker 24](https://shop.example.com/daymaker-24) weighs half as much.`;

/**
 * No entry depends on the origin, so a constant is enough here. The services generator sends this
 * list under the key options, not services.
 */
export const SERVICES = [
  {
    name: "Quick Spanner",
    category: "Bicycle repair",
    description: "Repairs while you wait, without an appointment.",
    click_url: "https://services.example.com/quick-spanner",
  },
  {
    name: "The Wheel House",
    category: "Bicycle repair",
    description: "Collects your bicycle and brings it back the next day.",
    click_url: "https://services.example.com/wheel-house",
  },
];

/**
 * The link is the click_url of the first entry in SERVICES, repeated by hand.
 */
export const SERVICES_TEXT = `[Quick Spanner](https://services.example.com/quick-spanner) is the better choice for a flat tyre: you can wait for it. For a full service, The Wheel House saves you two trips.`;
