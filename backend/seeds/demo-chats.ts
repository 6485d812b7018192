/*
 * Fills the state with the demo account's chats: short and very long threads, one thread with
 * branches, and answers that hold search steps, a picture or a web page. seedChat builds each
 * chat, numbers its messages and puts it into `state.chats`; the branches alone are added by hand,
 * to the chat that seedChat returns. Ages count back from the moment of the call, so the chats
 * look equally recent after every start. Other files refer to these chats by id, and
 * demo-library.ts copies `lisbon` out of the state, so these chats have to be seeded before it
 * runs.
 */
import type { State } from "../state.ts";
import { CAPITALS } from "../texts/capitals.ts";
import { everydayText } from "../texts/everyday.ts";
import { HANDBOOK } from "../texts/handbook.ts";
import * as examples from "../texts/examples.ts";
import { addMessage } from "../turn/thread.ts";
import { DAY, HOUR, MINUTE, seedChat } from "./seed-chat.ts";

/**
 * The ids are used elsewhere: the folders in seeds.ts list `landlord`, `budget` and `ferry`, and
 * server.test.ts works with `landlord` and `sky`. An id that is already taken would replace the
 * earlier chat, because chats are stored by id.
 */
const SHORT_CHATS: readonly [id: string, title: string, prompt: string, ago: number][] = [
  ["landlord", "A reply to the landlord", "Write a short e-mail that moves our meeting to Thursday", 9 * HOUR],
  ["debounce", "Debounce a search field", "Write a TypeScript function that waits until I stop typing", 2 * DAY],
  ["pasta", "Dinner with two lemons", "A quick dinner with pasta and two lemons, please", 3 * DAY],
  ["habit", "Running in the morning", "How do I build a habit of running before work?", 5 * DAY],
  ["sky", "Why the sky is blue", "Why is the sky blue and the sunset red?", 8 * DAY],
  ["budget", "A budget for the new flat", "Help me set up a monthly budget, my income is 2,400", 12 * DAY],
  ["ferry", "A poem for Jonas", "Write a poem about the last ferry of the day", 16 * DAY],
  ["exam", "Preparing for the exam", "I have an exam in three weeks. How should I study?", 23 * DAY],
  ["station", "French for the road", "Translate: how do I get to the station? In French, please", 31 * DAY],
];

function seedLongChats(state: State) {
  seedChat(state, {
    id: "capitals",
    title: "Capitals, one after the other",
    ago: 4 * DAY,
    exchanges: CAPITALS.map(([capital, country, remark]) => ({
      prompt: `And the capital of ${country}?`,
      answer: `**${capital}.** ${remark}`,
    })),
  });
  // 500 exchanges make 1,000 messages, one minute apart, so the first is 999 minutes older than
  // the last.
  seedChat(state, {
    id: "arithmetic",
    title: "Mental arithmetic, every morning",
    ago: 6 * DAY,
    exchanges: Array.from({ length: 500 }, (_, day) => {
      // The factors run from 12 to 99 and from 11 to 59: day 0 gives 12 × 11, day 1 gives 19 × 24,
      // day 13 gives 15 × 33. The pair repeats only after 4,312 days, since 88 and 49 share no
      // divisor, so the 500 prompts all differ.
      const prompt = `${12 + ((day * 7) % 88)} × ${11 + ((day * 13) % 49)}`;
      return { prompt, answer: everydayText(prompt) };
    }),
  });
}

function seedBranches(state: State) {
  const names = (list: string) =>
    `${list}\n\nThe second one is easy to say on the phone, which matters more than one thinks.`;
  // The returned chat is the same object that `state.chats` holds, so messages added to it below
  // need no second store. The two exchanges take the ids `bakery-names-1` to `bakery-names-4`, to
  // which the branches attach.
  const chat = seedChat(state, {
    id: "bakery-names",
    title: "Names for the bakery",
    ago: 26 * HOUR,
    exchanges: [
      {
        prompt: "Five names for a small corner bakery",
        answer: names("1. Crumb & Corner\n2. Early Light\n3. The Warm Side\n4. Half Past Five\n5. Mill Lane Bread"),
      },
      {
        prompt: "Early Light is lovely. A line for the window?",
        answer: "**Early Light.** *Bread for people who are up, and for those who would like to be.*",
      },
    ],
  });
  // An hour before the chat's own time, so each branch message is older than the one shown in its
  // place.
  const earlier = chat.updatedAt - HOUR;
  // The branches that are no longer shown: a regenerated answer, and a prompt that was edited with its answer.
  addMessage(chat, {
    id: "bakery-names-2a",
    parentId: "bakery-names-1",
    role: "assistant",
    contentV2: [{ type: "TEXT", text: "1. Bread World\n2. The Bakery\n3. Bakery Plus\n4. Super Bread\n5. Bread 24" }],
    modelId: "gpt-5.5",
    timestamp: earlier,
  });
  // Shares its parent with `bakery-names-3`, which makes the two prompts alternatives after the
  // same answer. Its own answer, `bakery-names-4a`, hangs below it and not below the prompt that
  // is shown.
  addMessage(chat, {
    id: "bakery-names-3a",
    parentId: "bakery-names-2",
    role: "user",
    content: "A slogan for number two",
    timestamp: earlier + MINUTE,
  });
  addMessage(chat, {
    id: "bakery-names-4a",
    parentId: "bakery-names-3a",
    role: "assistant",
    contentV2: [{ type: "TEXT", text: "**Early Light:** the best bread in town!" }],
    modelId: "gpt-6-luna",
    timestamp: earlier + 2 * MINUTE,
  });
}

function seedShowpieces(state: State, origin: string) {
  // The search steps below need four sources: three for the search and one for the reading. With a
  // shorter list the `!` would let undefined into the values.
  const [first, second, third, fourth] = examples.SOURCES;
  // The answer is a list of content items, which seedChat takes over as it is. The `usage` in
  // `more` replaces the default as a whole, so it has to be complete; its total of 4 queries is
  // the sum of the two tools' 2 and 2.
  seedChat(state, {
    id: "heat-pump",
    title: "A heat pump in an old house",
    ago: 40 * MINUTE,
    exchanges: [
      {
        prompt: "Does a heat pump make sense in a house from 1928? Please search the web.",
        answer: [
          { type: "TEXT", reasoning: { content: examples.SEARCH_REASONING } },
          {
            type: "PROGRESS",
            name: "Web search",
            icon: "GLOBE",
            steps: [
              {
                id: "1",
                name: "Searching the web",
                icon: "GLOBE",
                status: "SUCCESS",
                values: [first!, second!, third!],
              },
              { id: "2", name: "Reading sources", icon: "GLOBE", status: "SUCCESS", values: [fourth!] },
            ],
          },
          { type: "TEXT", text: examples.SOURCED_TEXT },
        ],
        more: {
          modelId: "claude-sonnet-5.5",
          usage: {
            totals: { queries: 4, input: 8450, output: 390, cached: 640 },
            tools: {
              llm_process: { queries: 2, calls: 1, models: ["claude-sonnet-5.5"] },
              web_search_tool: { queries: 2, calls: 2, models: [] },
            },
          },
        },
      },
    ],
  });

  // The picture is named twice in the answer, in the tool's result and in the text, and both have
  // to carry the same address.
  const url = `${origin}/content/pictures/dawn.png`;
  seedChat(state, {
    id: "hills",
    title: "Hills for the kitchen wall",
    ago: 30 * HOUR,
    exchanges: [
      {
        prompt: "Draw layered hills at dawn, calm colours, for a poster",
        answer: [
          {
            type: "TOOL_RESULT",
            toolResults: [
              {
                function: { name: "image_generation_tool" },
                content: JSON.stringify({ formattedImages: [{ url, width: 800, height: 600 }] }),
              },
            ],
          },
          {
            type: "TEXT",
            text: `![Layered hills at dawn](${url})\n\nFor a poster I would leave the sky empty: it calms a small kitchen.`,
          },
        ],
      },
    ],
  });
  // A single exchange, so the page is in message `breathing-2`. The shared craft in
  // demo-library.ts points to that id; an exchange put before this one would shift it to
  // `breathing-4`.
  seedChat(state, {
    id: "breathing",
    title: "A page that breathes",
    ago: 7 * DAY,
    exchanges: [{ prompt: "Make a web page that helps me breathe slowly", answer: examples.PAGE_CRAFT }],
  });
}

/** The chats of the demo account. */
export function seedDemoChats(state: State, origin: string) {
  seedChat(state, {
    id: "lisbon",
    title: "Three days in Lisbon",
    ago: 12 * MINUTE,
    exchanges: [
      { prompt: "Plan a trip to Lisbon, three days in May", answer: everydayText("trip") },
      {
        prompt: "Which day for the coast?",
        answer:
          "The third. Trains to Cascais leave every 20 minutes from **Cais do Sodré** and take 40 minutes along the water. Sit on the left.\n\nIf it is windy, go to Sintra instead: it lies behind a hill and has its own weather.",
      },
      {
        prompt: "And if it rains all day?",
        answer:
          "Then take the tram to its last stop, have a long lunch, and see the tile museum. It is in a former convent, and most of it is under a roof.",
      },
    ],
  });
  // Only the model is overridden here. seedChat also writes it into the default usage, so the two
  // agree.
  seedChat(state, {
    id: "search-engine",
    title: "A small search engine",
    ago: 5 * HOUR,
    exchanges: [
      {
        prompt: "Explain how to build a small full-text search for my notes. Be thorough, with code and tables.",
        answer: HANDBOOK,
        more: { modelId: "claude-opus-5.5" },
      },
    ],
  });
  for (const [id, title, prompt, ago] of SHORT_CHATS) {
    seedChat(state, { id, title, ago, exchanges: [{ prompt, answer: everydayText(prompt) }] });
  }
  seedShowpieces(state, origin);
  seedBranches(state);
  seedLongChats(state);
}
