/**
 * Compares two versions such as "4.1.9". Returns a negative number if the first is older, a positive one if it is
 * newer, and 0 if both are the same. Throws if a text has another format.
 */
export function compareVersions(one: string, other: string): number {
  const first = numbersOf(one);
  const second = numbersOf(other);
  return first.major - second.major || first.minor - second.minor || first.patch - second.patch;
}

function numbersOf(version: string) {
  if (!/^\d+\.\d+\.\d+$/.test(version)) throw new Error(`Not a version: ${version}`);
  const [major = 0, minor = 0, patch = 0] = version.split('.').map(Number);
  return { major, minor, patch };
}
