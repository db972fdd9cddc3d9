import type { ReactNode } from 'react';

/** Browsers read out elements with the role `alert` by themselves. */
export const announce = (_text: string) => {};
export const Announcement = (_props: { children: ReactNode }) => null;
