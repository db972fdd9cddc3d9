/** A tree of texts; a null has no text in its language. */
export interface Catalogue {
  [name: string]: string | null | Catalogue | readonly (string | null)[];
}
