/** A page can't keep anybody from it. */
export const refuseCapture = () => () => {};
