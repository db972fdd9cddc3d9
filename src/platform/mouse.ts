/** A finger moves everything by itself. */
export function dragWithMouse() {}
