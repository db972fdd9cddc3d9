/** Browsers have it. */
export function installRandomness() {}
