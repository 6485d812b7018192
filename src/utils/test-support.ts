/** How long it computes, in milliseconds. The clock would also count what other programs do meanwhile. */
export function computingTime(work: () => void): number {
  const start = process.cpuUsage();
  work();
  const { user, system } = process.cpuUsage(start);
  return (user + system) / 1000;
}
