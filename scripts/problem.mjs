/** An error that the user can fix, such as a port in use. Only its message is printed, without a stack trace. */
export class Problem extends Error {}
