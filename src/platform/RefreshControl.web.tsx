/**
 * Lets the user refresh a list by pulling it down with a finger, or by scrolling up with the mouse wheel when the list
 * is already at its top. Browsers have no such control.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ActivityIndicator, type RefreshControlProps, StyleSheet, View } from 'react-native';

/** Pixels that the list must be pulled down. Then it is refreshed when the user lets go. */
const FAR_ENOUGH = 64;
/** Milliseconds without a wheel event after which the next event begins a new gesture. */
const PAUSE = 200;

export function RefreshControl({
  refreshing,
  onRefresh,
  colors,
  progressBackgroundColor,
  children,
  style,
}: RefreshControlProps) {
  const frame = useRef<View>(null);
  const [pulled, setPulled] = useState(0);

  const isBusy = useEffectEvent(() => refreshing);
  const refresh = useEffectEvent(() => onRefresh?.());

  useEffect(() => {
    const element = frame.current as unknown as HTMLElement;
    const isAtTop = () => (element.firstElementChild?.scrollTop ?? 0) <= 0;
    let start: number | undefined;
    let distance = 0;
    let endOfTurn: ReturnType<typeof setTimeout> | undefined;
    let fromTop = false;

    const pull = (by: number) => {
      distance = isBusy() ? 0 : Math.max(0, Math.min(by, FAR_ENOUGH * 1.5));
      setPulled(distance);
    };
    const release = () => {
      if (distance >= FAR_ENOUGH) refresh();
      pull(0);
    };
    const listeners = {
      touchstart: ({ touches }: TouchEvent) => {
        start = isAtTop() ? touches[0]?.clientY : undefined;
      },
      touchmove: (event: TouchEvent) => {
        const y = event.touches[0]?.clientY;
        if (start === undefined || y === undefined) return;
        pull((y - start) / 2);
        if (distance > 0 && event.cancelable) event.preventDefault();
      },
      touchend: release,
      wheel: ({ deltaY }: WheelEvent) => {
        // Only a wheel gesture that begins at the top of the list can refresh it. A long gesture that only ends there
        // must not.
        fromTop = isAtTop() && (endOfTurn === undefined || fromTop);
        clearTimeout(endOfTurn);
        endOfTurn = setTimeout(() => {
          endOfTurn = undefined;
          pull(0);
        }, PAUSE);
        if (!fromTop) return;
        pull(distance - deltaY / 3);
        if (distance < FAR_ENOUGH) return;
        fromTop = false;
        release();
      },
    };
    const entries = Object.entries(listeners) as [string, (event: Event) => void][];
    for (const [name, listener] of entries) element.addEventListener(name, listener, { passive: name !== 'touchmove' });
    return () => {
      clearTimeout(endOfTurn);
      for (const [name, listener] of entries) element.removeEventListener(name, listener);
    };
  }, []);

  const distance = refreshing ? FAR_ENOUGH : pulled;
  return (
    <View ref={frame} style={[style, styles.frame]}>
      {children}
      {distance > 0 && (
        <View
          role="progressbar"
          style={[
            styles.spinner,
            { backgroundColor: progressBackgroundColor, opacity: distance / FAR_ENOUGH, top: distance / 2 - 16 },
          ]}
        >
          <ActivityIndicator size="small" color={colors?.[0]} animating={refreshing} hidesWhenStopped={false} />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { overflow: 'hidden' },
  spinner: {
    position: 'absolute',
    alignSelf: 'center',
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: '0px 1px 4px rgba(0, 0, 0, 0.3)',
    pointerEvents: 'none',
  },
});
