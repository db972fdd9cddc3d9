/** Compares versions such as "4.1.9" by their numbers: negative, 0 or positive. Fails on any other text. */
export function compareVersions(one: string, other: string): number {
  const numbers = [one, other].map((version) => {
    if (!/^\d+\.\d+\.\d+$/.test(version)) throw new Error(`Not a version: ${version}`);
    return version.split('.').map(Number);
  });
  const [first = [], second = []] = numbers;
  return first.map((number, index) => number - (second[index] as number)).find((difference) => difference !== 0) ?? 0;
}
