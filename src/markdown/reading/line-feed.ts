/**
 * Follows a text that may grow: each whole line is added once. What has arrived of the last one comes back, to be added
 * to a branch of the state.
 */
export function createLineFeed<State>(
  create: () => State,
  addLine: (state: State, line: string) => void,
): (text: string) => { state: State; rest: string } {
  let source = "";
  let state = create();
  return (text) => {
    if (text.slice(0, source.length) !== source) {
      source = "";
      state = create();
    }
    const lines = text.slice(source.length).split("\n");
    const rest = lines.pop()!;
    for (const line of lines) addLine(state, line);
    source = text.slice(0, text.length - rest.length);
    return { state, rest };
  };
}
