/**
 * Returns properties for a control whose role isn't "button", so that the user can press it with the space key. Empty
 * on phones, which have no such key.
 */
export const spaceKey = (_press: () => void): object => ({});
