import type { ReactNode } from 'react';

/** Browsers read out by themselves what has the role of an alert. */
export const announce = (_text: string) => {};
export const Announcement = (_props: { children: ReactNode }) => null;
