/**
 * Compares two versions such as "4.1.9". Returns a negative number if the first is older, a positive one if it is
 * newer, and 0 if both are the same. Throws if a text has another format.
 */
export function compareVersions(one: string, other: string): number {
  const numbers = [one, other].map((version) => {
    if (!/^\d+\.\d+\.\d+$/.test(version)) throw new Error(`Not a version: ${version}`);
    return version.split('.').map(Number);
  });
  const [first = [], second = []] = numbers;
  return first.map((number, index) => number - (second[index] as number)).find((difference) => difference !== 0) ?? 0;
}
