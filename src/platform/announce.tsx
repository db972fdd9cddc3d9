/**
 * Tells a phone's screen reader what has changed: by itself it reads only what its user touches. It can be heard by
 * others, so nothing secret may come here.
 */
import { Children, type ReactNode, useContext, useEffect, useRef } from 'react';
import { AccessibilityInfo } from 'react-native';
import { useIsInFront } from './navigation/useIsSeen';
import { InSight } from './navigation/windows';

/** After what is being read: a new screen's beginning would silence it. */
export const announce = (text: string) => AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });

/** Is read out once the user could see it, and again when it changes. */
export function Announcement({ children }: { children: ReactNode }) {
  const text = Children.toArray(children).join('');
  const isInSight = useContext(InSight);
  const isInFront = useIsInFront();
  const told = useRef('');
  useEffect(() => {
    if (!isInSight || !isInFront || text === told.current) return;
    told.current = text;
    announce(text);
  }, [text, isInSight, isInFront]);
  return null;
}
