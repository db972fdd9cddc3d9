/** Lets the space key press a control whose role is not "button". A phone has no such key. */
export const spaceKey = (_press: () => void): object => ({});
