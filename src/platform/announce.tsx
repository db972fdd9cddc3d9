/**
 * Makes a phone's screen reader read out changes: on its own it reads only what the user touches. Other people may hear
 * it, so nothing secret may be passed here.
 */
import { Children, type ReactNode, useContext, useEffect, useRef } from 'react';
import { AccessibilityInfo } from 'react-native';
import { useIsInFront } from './navigation/useIsSeen';
import { InSight } from './navigation/windows';

/**
 * Reads a text out after the current one. Without the queue, the screen reader would drop the text when it starts to
 * read a new screen.
 */
export const announce = (text: string) => AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });

/** Reads its text out as soon as the screen with it is visible, and again when the text changes. */
export function Announcement({ children }: { children: ReactNode }) {
  const text = Children.toArray(children).join('');
  const isInSight = useContext(InSight);
  const isInFront = useIsInFront();
  const lastText = useRef('');
  useEffect(() => {
    if (!isInSight || !isInFront || text === lastText.current) return;
    lastText.current = text;
    announce(text);
  }, [text, isInSight, isInFront]);
  return null;
}
