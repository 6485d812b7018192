import { memo, useEffect, useState, type ReactNode } from "react";
import { View } from "react-native";

/** The parts of a group are one view, which is rendered again only when one of them changes. */
const PARTS_IN_GROUP = 24;
/**
 * Only these groups are rendered at once. The rest of a long column follows in steps, so that the app isn't blocked.
 */
const FIRST_GROUPS = 6;
const GROUPS_IN_STEP = 2;

type GroupProps<Part> = { parts: readonly Part[]; from: number; draw: (part: Part, index: number) => ReactNode };

const Group = memo(
  function Group<Part>({ parts, from, draw }: GroupProps<Part>) {
    return <View>{parts.map((part, index) => draw(part, from + index))}</View>;
  },
  (before, after) =>
    before.draw === after.draw &&
    before.from === after.from &&
    before.parts.length === after.parts.length &&
    before.parts.every((part, index) => part === after.parts[index]),
) as <Part>(props: GroupProps<Part>) => ReactNode;

/** The number of groups to render now. Once all have been, new ones are rendered at once. */
function useSteps(count: number): number {
  const [steps, setSteps] = useState(count <= FIRST_GROUPS ? Infinity : FIRST_GROUPS);
  useEffect(() => {
    if (steps === Infinity) return;
    const timer = setTimeout(() => setSteps(steps + GROUPS_IN_STEP >= count ? Infinity : steps + GROUPS_IN_STEP));
    return () => clearTimeout(timer);
  }, [steps, count]);
  return Math.min(steps, count);
}

type LongColumnProps<Part> = {
  parts: readonly Part[];
  /** A new function renders all parts again. */
  draw: (part: Part, index: number) => ReactNode;
  /** How much longer one part takes to render than usual. Groups get smaller accordingly. */
  weight?: number;
};

/** Shows parts below each other, quickly even if there are thousands. */
export function LongColumn<Part>({ parts, draw, weight = 1 }: LongColumnProps<Part>) {
  const size = Math.max(1, Math.floor(PARTS_IN_GROUP / Math.max(1, weight)));
  const count = useSteps(Math.ceil(parts.length / size));
  return Array.from({ length: count }, (_, index) => (
    <Group key={index} parts={parts.slice(index * size, (index + 1) * size)} from={index * size} draw={draw} />
  ));
}
