type IncrementalReader<State> = {
  create: () => State;
  /** A copy that can go on without changing the original. */
  fork: (state: State) => State;
  addLine: (state: State, line: string) => void;
};

/**
 * Reads a text that may grow, each complete line only once. Returns the last line, which may be incomplete, and a copy
 * of the state to which the caller can add it.
 */
export function createIncrementalReader<State>({ create, fork, addLine }: IncrementalReader<State>) {
  let source = "";
  let state = create();
  return (text: string): { state: State; lastLine: string } => {
    if (text.slice(0, source.length) !== source) {
      source = "";
      state = create();
    }
    const lines = text.slice(source.length).split("\n");
    const lastLine = lines.pop()!;
    for (const line of lines) addLine(state, line);
    source = text.slice(0, text.length - lastLine.length);
    return { state: fork(state), lastLine };
  };
}
