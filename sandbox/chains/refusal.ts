/** A node's own words for what it doesn't take. */
export class Refusal extends Error {
  constructor(
    message: string,
    /** Where the node gives one. */
    readonly code: string | number = '',
  ) {
    super(message);
  }
}
