/** Markdown with all elements that an answer may contain. */
export const SAMPLE_ANSWER = `## A weekend in Lisbon

Lisbon rewards **slow mornings** and *long evenings*. Start in the Alfama, then follow the tram line uphill; the [city guide](https://example.org/lisbon) lists the stops [[1]](cite:1) [[2]](cite:2).

### What to pack

1. Comfortable shoes, since the pavement is \`calçada\`
2. A light jacket
   - for the wind on the river
   - and for the *miradouros* at night
3. A reusable bottle

- [x] Book the train
- [ ] Reserve a table
- [ ] Charge the camera

| Place | Best time | Ticket | Why go |
|:------|:---------:|-------:|--------|
| Belém Tower | 9:00 | €8 | Quiet before the coaches arrive, with the river in the morning light |
| LX Factory | 17:00 | free | Books, coffee, **music** |
| Oceanarium | 14:00 | €25 | A good plan for rain |

> Travel is the only thing you buy that makes you richer.
>
> > Said everyone, everywhere.

#### A little script

\`\`\`ts
type Stop = { name: string; minutes: number };

// Adds up the walking time between stops.
export async function totalTime(stops: Stop[]): Promise<number> {
  const factor = 1.25;
  return stops.reduce((sum, stop) => sum + stop.minutes * factor, 0);
}
\`\`\`

The walk takes about $t = \\frac{d}{v}$ hours:

$$
t = \\frac{12\\,km}{4\\,km/h} = 3\\,h
$$

---

H<sub>2</sub>O, x<sup>2</sup>, ==marked==, ~~gone~~ and https://example.org end the tour.
`;
