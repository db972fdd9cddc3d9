import type { ReactNode } from 'react';

/** Does nothing, because browsers automatically read aloud elements with the role `alert`. */
export const announce = (_text: string) => {};
export const Announcement = (_props: { children: ReactNode }) => null;
