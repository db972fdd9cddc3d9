/** Types of the generated module `pageScript`, which contains the wallet's scripts for web pages as strings. */
export const pageScript: string;
export const frameScript: string;
