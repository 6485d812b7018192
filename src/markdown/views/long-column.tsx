import { memo, useEffect, useState, type ReactNode } from "react";
import { View } from "react-native";

/** So many parts make one view, which is drawn again only when one of them changes. */
const PARTS_IN_GROUP = 24;
/** What is drawn at once. The rest of a very long column follows in steps, so that nothing stands still meanwhile. */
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

/** How many groups are drawn so far: all of them once they have been. */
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
  /** Has to stay the same function for what is drawn to stay. */
  draw: (part: Part, index: number) => ReactNode;
  /** How many usual parts one of these weighs. */
  weight?: number;
};

/** Parts below each other, of which there may be thousands. */
export function LongColumn<Part>({ parts, draw, weight = 1 }: LongColumnProps<Part>) {
  const size = Math.max(1, Math.floor(PARTS_IN_GROUP / Math.max(1, weight)));
  const count = useSteps(Math.ceil(parts.length / size));
  return Array.from({ length: count }, (_, index) => (
    <Group key={index} parts={parts.slice(index * size, (index + 1) * size)} from={index * size} draw={draw} />
  ));
}
