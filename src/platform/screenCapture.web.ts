/** Does nothing, because a page can't prevent screenshots. */
export const refuseCapture = () => () => {};
