/** A tree of texts; a null has no text in its language. */
export interface Catalogue {
  [name: string]: string | null | Catalogue | readonly (string | null)[];
}

const isSection = (value: unknown): value is Catalogue =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const isText = (value: unknown): value is string => typeof value === 'string';

/**
 * What counts of a catalogue that came from elsewhere: texts, where English has a text or knows nothing of the place, and
 * sections where it has one. A screen that got anything else in the place of a text could not be drawn.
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
