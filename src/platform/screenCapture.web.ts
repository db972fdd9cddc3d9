/** Does nothing, because web pages can't prevent screenshots. */
export const refuseCapture = () => () => {};
