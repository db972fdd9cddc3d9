/**
 * Makes the phone's screen reader read messages aloud. Without this, it reads only what the user touches. Other people
 * may hear the messages, so they must not contain secrets.
 */
import { Children, type ReactNode, useContext, useEffect, useRef } from 'react';
import { AccessibilityInfo } from 'react-native';
import { useIsInFront } from './navigation/useIsSeen';
import { InSight } from './navigation/windows';

/**
 * Reads a text aloud after the current one. Without `queue`, the screen reader would skip the text when it begins to
 * read a new screen.
 */
export const announce = (text: string) => AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });

/** Reads its text aloud when its screen becomes visible, and again each time the text changes. */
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
