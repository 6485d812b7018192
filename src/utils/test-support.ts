/** The processor time that the work takes, in milliseconds. A clock would also count what other programs do meanwhile. */
export function cpuTime(work: () => void): number {
  const start = process.cpuUsage();
  work();
  const { user, system } = process.cpuUsage(start);
  return (user + system) / 1000;
}
