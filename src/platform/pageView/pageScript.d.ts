/** Types of a module that scripts/pageScript.cjs generates. */
export const pageScript: string;
export const frameScript: string;
