import type { OrientationName } from './orientation';

/** The wallet stands upright in its frame, whatever the browser's window looks like. */
export const currentOrientation = async (): Promise<OrientationName> => 'PORTRAIT';

export const onOrientationChange = (_listener: (orientation: OrientationName) => void) => () => {};

export const keepUpright = async () => {};
