/**
 * Gives other modules one place to read the version string from.
 */
export const Version = '1.3.3';
