type IncrementalReader<State> = {
  create: () => State;
  /** A state that goes on from here without changing this one. */
  branch: (state: State) => State;
  addLine: (state: State, line: string) => void;
};

/**
 * Follows a text that may grow: each whole line is read once. What has arrived of the last one comes back, together with
 * a state of its own to add it to.
 */
export function createIncrementalReader<State>({ create, branch, addLine }: IncrementalReader<State>) {
  let source = "";
  let state = create();
  return (text: string): { end: State; rest: string } => {
    if (text.slice(0, source.length) !== source) {
      source = "";
      state = create();
    }
    const lines = text.slice(source.length).split("\n");
    const rest = lines.pop()!;
    for (const line of lines) addLine(state, line);
    source = text.slice(0, text.length - rest.length);
    return { end: branch(state), rest };
  };
}
