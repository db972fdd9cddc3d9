/** Texts in one language, in named sections. `null` means that a text is missing in this language. */
export interface Catalogue {
  [name: string]: string | null | Catalogue | readonly (string | null)[];
}

const isSection = (value: unknown): value is Catalogue =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const isText = (value: unknown): value is string => typeof value === 'string';

/**
 * Removes everything from a CMS catalogue that doesn't match the structure of the English one, such as a section where
 * English has a text. A screen that gets a section instead of a text would crash.
 */
export function onlyTexts(given: unknown, english: Catalogue): Catalogue {
  if (!isSection(given)) return {};
  return Object.fromEntries(
    Object.entries(given).flatMap(([name, value]): [string, Catalogue[string]][] => {
      const expected = Object.hasOwn(english, name) ? english[name] : null;
      if (isSection(expected)) return [[name, onlyTexts(value, expected)]];
      if (Array.isArray(expected))
        return Array.isArray(value) ? [[name, value.map((one) => (isText(one) ? one : null))]] : [];
      return isText(value) ? [[name, value]] : [];
    }),
  );
}
