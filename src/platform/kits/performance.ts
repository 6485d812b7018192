import { getPerformance, trace } from "@react-native-firebase/perf";

export type Trace = {
  putMetric: (name: string, value: number) => void;
  stop: () => void;
};

/** Measures how long something takes. Never throws, so that the measured code goes on if measuring fails. */
export function startTrace(name: string, attributes: Readonly<Record<string, string>>): Trace {
  const running = attempt(() => {
    const started = trace(getPerformance(), name);
    for (const [key, value] of Object.entries(attributes)) started.putAttribute(key, value);
    started.start();
    return started;
  });
  return {
    putMetric: (metric, value) => attempt(() => running?.putMetric(metric, value)),
    stop: () => attempt(() => running?.stop()),
  };
}

function attempt<Result>(measure: () => Result): Result | undefined {
  try {
    return measure();
  } catch (error) {
    console.warn("A performance trace failed", error);
    return undefined;
  }
}
