/** The module itself is written by scripts/pageScript.cjs. */
export const pageScript: string;
export const frameScript: string;
