/** Does nothing on phones, where users scroll with their fingers. */
export function dragWithMouse() {}
