/**
 * Returns properties that let the space key press a control whose role isn't "button". Empty on phones, which have no
 * such key.
 */
export const spaceKey = (_press: () => void): object => ({});
