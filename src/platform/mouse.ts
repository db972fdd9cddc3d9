/** Does nothing on phones, where fingers scroll everything. */
export function dragWithMouse() {}
