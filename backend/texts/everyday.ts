/*
 * Picks a prepared text for a prompt by matching patterns, with no state between calls, so the
 * same prompt gets the same answer. A question about a capital is tried first, then a
 * multiplication, then the list of topics, and a general text closes the chain. The two helpers
 * return undefined when they have nothing to say, and that is what hands the prompt on to the next
 * step. Only the capital and the multiplication build their text from the prompt; the topics
 * return theirs unchanged.
 */
import { CAPITALS } from "./capitals.ts";

/**
 * The patterns must stay without the g flag: with it, test() would remember where it stopped, and
 * the same prompt could match once and fail the next time. Since the first match wins, the order
 * of the list decides between topics. "A budget for a trip" gets the travel plan, "a poem about
 * the sky" gets the poem, and "Hi, plan a trip" gets only the greeting, because that pattern looks
 * at the start of the prompt.
 */
type Topic = { about: RegExp; text: string };

/** Answers to what people ask every day. The first topic that the prompt touches is taken. */
const TOPICS: readonly Topic[] = [
  {
    about: /^(hi|hello|hey|good (morning|afternoon|evening))\b/i,
    text: `Hello! What would you like to work on? I can think something through with you, write or correct a text, explain an idea, or plan the next few days.`,
  },
  {
    about: /^(thanks|thank you|great|perfect)\b/i,
    text: `You're welcome! If something still feels off when you try it, tell me what happened and we'll adjust it.`,
  },
  {
    about: /\b(trip|travel|itinerary|weekend in|week in|visit|holiday|vacation|city break)\b/i,
    text: `Here is a plan that leaves room to wander.

**Day 1: arrive and walk**
- Drop your bags and walk the old centre without a list.
- Eat early at a small place near the market; kitchens there are at their best before eight.

**Day 2: the one big thing**
- Pick *one* sight that you would be sorry to miss, and be there when it opens.
- Keep the afternoon for the quarter next to it, not for the other end of town.

**Day 3: out of the city**
- Take a regional train for an hour: a coast path, a vineyard, a lake.
- Be back for a late dinner.

| | Relaxed | Full |
|---|---|---|
| Sights a day | 1 | 3 |
| Walking | 6 km | 14 km |
| Budget a day | €70 | €110 |

> Book only the first night, the big sight and the train back. Everything else gets better when it stays open.

Shall I fit this to your dates and budget?`,
  },
  {
    about: /\b(recipe|cook|cooking|dinner|lunch|pasta|soup|bake|bread|vegetarian|ingredients)\b/i,
    text: `Try **lemon pasta with crisp crumbs**. It takes 20 minutes and needs one pan and one pot.

**For two people**

- 200 g spaghetti
- 1 lemon, zest and juice
- 2 cloves of garlic
- 40 g hard cheese, finely grated
- a handful of breadcrumbs
- olive oil, black pepper, parsley

**How to do it**

1. Toast the crumbs in a spoonful of oil until golden. Set them aside with the lemon zest.
2. Cook the pasta a minute shorter than the packet says. Keep a cup of its water.
3. Warm the sliced garlic in plenty of oil, gently, until it smells sweet.
4. Add the pasta, half the water and the lemon juice. Toss over the heat until the sauce turns glossy.
5. Take it off the heat, stir in the cheese, and scatter the crumbs on top.

If you have courgettes, slice them thin and let them brown in the oil before the garlic goes in.`,
  },
  {
    about: /\b(code|function|javascript|typescript|python|sql|regex|bug|api|algorithm|script|program)\b/i,
    text: `A small function does this well. It waits until the calls have stopped for a moment, and then runs once with the latest values.

\`\`\`ts
function debounce<Args extends unknown[]>(run: (...args: Args) => void, wait = 300) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return (...args: Args) => {
    clearTimeout(timer);
    timer = setTimeout(() => run(...args), wait);
  };
}

const search = debounce((term: string) => fetchResults(term));
\`\`\`

Two things to watch:

- **Create it once.** If \`debounce(...)\` runs again on every render, each copy has a timer of its own and nothing is held back.
- **Cancel it on the way out.** A timer that fires after the page has closed works on things that are gone.

For a scroll handler you would want the opposite: run at once, then ignore further calls for a while. That is usually called *throttling*.`,
  },
  {
    about: /\b(e-?mail|letter|message to|reply to|write to|apolog|cover letter|invite|invitation)\b/i,
    text: `Here is a draft. It says what you need in the first line and makes it easy to answer.

---

**Subject:** Moving our meeting to Thursday

Hi Marta,

could we move tomorrow's meeting to Thursday at 10:00? The figures from the supplier arrive only tomorrow evening, and I'd like us to decide with them in front of us.

If Thursday doesn't work, Friday morning is free on my side too.

Thank you,
Ada

---

I kept it short on purpose. If you two are less familiar, open with "Dear Marta" and replace "could we" by "would it be possible to".`,
  },
  {
    about: /\b(poem|haiku|story|tale|lyrics|rhyme)\b/i,
    text: `**The last ferry**

The harbour folds its lights away,
one window at a time;
a rope lets go, a gull complains,
the engines find their rhyme.

Behind us, somebody still waves
at nobody we know.
The water keeps a road of gold
as long as roads can glow,

and then it is the open dark,
the salt, the hum, the cold,
and someone pours you half their tea
in a cup too hot to hold.`,
  },
  {
    about: /\b(sleep|tired|insomnia|exercise|run|running|workout|back pain|stretch|healthy|habit)\b/i,
    text: `Start smaller than feels useful, and tie it to something that already happens every day.

1. **Choose one cue.** "After I put the kettle on" works better than "in the morning".
2. **Make it two minutes long.** Two minutes can't be postponed, and most days you will go on anyway.
3. **Never miss twice.** One missed day changes nothing; the second one starts a new habit.

For sleep, the strongest lever is the time you *get up*, not the time you go to bed. Keep it within half an hour, weekends included, for two weeks. Daylight in the first hour helps more than any app.

If pain or tiredness lasts longer than a few weeks, please have a doctor look at it.`,
  },
  {
    about: /\b(budget|money|save|saving|invest|rent|salary|tax|mortgage)\b/i,
    text: `A budget that lasts has three numbers, not thirty.

| What | Share of your income | For 2,400 a month |
|---|---:|---:|
| Fixed costs | 50 % | 1,200 |
| Free to spend | 30 % | 720 |
| Saved on pay day | 20 % | 480 |

- **Save first.** Let a standing order move the money on the day your salary arrives. What isn't there isn't spent.
- **Build a cushion** of three months of fixed costs before you think about investing.
- **Look once a month**, for ten minutes. More often, and you'll stop looking at all.

If your fixed costs are well above half, rent or a car is usually the reason, and no amount of skipped coffee makes up for it. Shall we go through yours?`,
  },
  {
    about: /\b(learn|study|exam|language|vocabulary|practice|practise|memorise|memorize)\b/i,
    text: `Test yourself instead of reading it again. It feels harder, and that is exactly why it works.

**A week that adds up**

- **Monday to Friday, 25 minutes:** 15 minutes of recalling old material with the book closed, 10 minutes of something new.
- **Saturday:** use it for real. Write half a page, solve an old exam, talk to somebody.
- **Sunday:** nothing. Forgetting a little is part of the method.

Space the repetitions out: after one day, three days, a week, three weeks. Whatever you still know after three weeks is yours.

Tell me the subject and the date, and I'll turn this into a timetable.`,
  },
  {
    about: /\b(translate|translation|in (french|spanish|german|italian|japanese))\b/i,
    text: `Here are three versions, from formal to friendly:

- **Formal:** *Pourriez-vous m'indiquer le chemin de la gare, s'il vous plaît ?*
- **Everyday:** *Vous savez comment aller à la gare ?*
- **Among friends:** *C'est par où, la gare ?*

The everyday one is right in almost any street. If you only remember one word, remember **la gare**, and look puzzled.`,
  },
  {
    about: /\b(summar|key points|tl;?dr|shorten)/i,
    text: `**In one sentence:** the project is on time, but only because one team is carrying the work of two.

**The points that matter**

1. The first release went out on the planned date, with two features fewer than announced.
2. Support questions doubled in the week after it and are back to normal now.
3. The next milestone depends on a person who leaves in March, and nobody has been named to follow.

**What has to be decided:** who takes over, and by when. The rest can wait for the next report.`,
  },
  {
    about: /\b(sky|blue|sunset|rainbow|light)\b/i,
    text: `The sky is blue because air scatters blue light far more than red.

**What happens**

Light from the sun is a mixture of all colours. On its way through the air it bumps into molecules far smaller than its wavelength, and blue light, with its shorter waves, is thrown aside much more than red. So blue reaches your eyes from every direction, while red travels on almost undisturbed.

**Why evenings are different**

In the evening the light comes in at a low angle and crosses about forty times as much air. By then most of the blue has been scattered away, and what is left is orange and red.

**A way to check it yourself:** put a few drops of milk into a glass of water and shine a torch through it. From the side the water looks bluish; look straight into the light and it turns orange.`,
  },
];

/**
 * The last resort, which lets everydayText promise a string for any prompt, an empty one included.
 * Its closing sentence names the subjects that the topics and the two helpers cover, so it has to
 * change together with them.
 */
const ANYTHING = `Here is how I would go about it.

1. **Say what a good result looks like.** One sentence is enough, and it settles half of the later questions.
2. **Find the step that everything else waits for**, and begin there, even if it is not the pleasant one.
3. **Leave the rest for later.** Most of it gets easier once the first step is done, and some of it turns out not to be needed.

*I stand in for the real models while Zephal is being developed, so I know only a few things well: trips, cooking, code, letters, sleep, money, learning, capitals and multiplication.*`;

/**
 * Looks the country up by its full name, ignoring case. Both a prompt without the phrase "capital
 * of" and a country that is not in the list end in undefined, so such a prompt can still reach a
 * topic or the general text.
 */
function capitalText(prompt: string): string | undefined {
  // The group takes letters and spaces and stops at the first other character. "What is the
  // capital of the Netherlands?" yields "netherlands": the article is skipped before the group,
  // and the question mark ends it. The u flag is needed for \p{L}, which lets accented letters
  // through. If nothing matches, the ?. chain leaves country undefined.
  const country = /capital of (?:the )?([\p{L} ]+)/iu.exec(prompt)?.[1]?.trim().toLowerCase();
  // An undefined country equals no name, so find comes back empty and the empty array leaves
  // capital and remark undefined. That spares a separate check. Entries are read by position as
  // capital, country, remark; the country is skipped here because it was only needed for the
  // search.
  const [capital, , remark] = CAPITALS.find(([, name]) => name.toLowerCase() === country) ?? [];
  // When no entry was found, && passes on the undefined capital instead of building a text around
  // it, and the ?? in everydayText moves to the next step.
  return capital && `**${capital}.** ${remark}`;
}

/** The way one would do it in one's head. */
function productText(prompt: string): string | undefined {
  // Number runs over the whole match as well as the two groups. The whole match, such as "12 ×
  // 34", turns into NaN and is skipped by the leading comma. With at most four digits a side, the
  // largest product is 9999 × 9999 = 99,980,001, which a number holds exactly.
  const [, a, b] = /(\d{1,4})\s*(?:[×x*]|times)\s*(\d{1,4})/i.exec(prompt)?.map(Number) ?? [];
  // Compared with undefined rather than tested for truth, because 0 is a valid factor: "0 times 5"
  // should give 0 and not fall through to the topics.
  if (a === undefined || b === undefined) return undefined;
  // Everything but the last digit, not just the tens place: 34 gives 30 and leaves 4, while 347
  // gives 340 and leaves 7.
  const tens = Math.floor(b / 10) * 10;
  const ones = b - tens;
  // The English locale groups the digits, so 120 × 40 appears as 4,800. The figures in the
  // explanation below are printed without separators.
  const result = `**${(a * b).toLocaleString("en")}**`;
  // With 7 the tens are 0, and with 40 the ones are 0. One half of the split would then be a
  // multiplication by zero and explain nothing, so the bare result is enough.
  if (!tens || !ones) return `${result}.`;
  // For 12 × 34 this reads: split 34 into 30 and 4, 12 × 30 = 360, 12 × 4 = 48, together 408. Only
  // the second factor is ever split.
  return `${result}. Split ${b} into ${tens} and ${ones}: ${a} × ${tens} = ${a * tens}, ${a} × ${ones} = ${a * ones}, and together that is ${a * b}.`;
}

/**
 * The order is part of the behaviour. A prompt that holds both a multiplication and a topic word,
 * such as "what is 12 times 30 in python", is answered with 360 and never reaches the topics. The
 * operator ?? moves on only at null or undefined, which is why the helpers signal "not mine" with
 * undefined.
 */
export const everydayText = (prompt: string): string =>
  capitalText(prompt) ?? productText(prompt) ?? TOPICS.find(({ about }) => about.test(prompt))?.text ?? ANYTHING;
