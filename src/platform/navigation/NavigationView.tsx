/** Draws the current layout: the root, modals above it, and overlays above everything. */
import { type ComponentType, type ReactNode, useContext, useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { onBack } from '../back';
import type { Layout, ShownScreen, Tabs } from './layout';
import { currentLayout, handleBack, reportVisibility, subscribeLayout } from './navigation';
import { OverlayWindow } from './OverlayWindow';
import { StackView } from './StackView';
import { TapGuard, useHasJustLeft } from './TapGuard';
import { InSight, isWindowAppearing, reportTouch } from './windows';

interface Props {
  TabBar: ComponentType<Tabs>;
  /** Draws a screen by its name. */
  Screen: ComponentType<ShownScreen>;
}

/**
 * Draws the tabs. The selected one comes first, and the others one frame later, so that the user waits for one screen
 * only. Tabs that aren't selected stay mounted.
 */
function TabsView({ tabs, selected, drawStack, children }: Tabs & { drawStack: DrawStack; children: ReactNode }) {
  const isInSight = useContext(InSight);
  const [isFirstShown, setFirstShown] = useState(false);
  useEffect(() => {
    const frame = requestAnimationFrame(() => setFirstShown(true));
    return () => cancelAnimationFrame(frame);
  }, []);
  return (
    <View style={styles.fill}>
      <View style={styles.fill}>
        {tabs.map(
          ({ stack, testID }, index) =>
            (isFirstShown || index === selected) && (
              <View key={testID} style={[StyleSheet.absoluteFill, index !== selected && styles.unselected]}>
                <InSight value={isInSight && index === selected}>{drawStack(stack)}</InSight>
              </View>
            ),
        )}
      </View>
      {!tabs[selected]?.stack.at(-1)?.hidesTabs && children}
    </View>
  );
}

/**
 * Returns the layout to draw. While an iPhone's window is appearing, the screens stay as they are: a window whose
 * screen is removed meanwhile would block every touch. Only overlays, which ask for the PIN, are shown at once.
 */
function useLayout(): Layout {
  const layout = useSyncExternalStore(subscribeLayout, currentLayout);
  const mustStay = useSyncExternalStore(isWindowAppearing.subscribe, isWindowAppearing.get);
  const [drawn, setDrawn] = useState(layout);
  if (!mustStay && drawn !== layout) setDrawn(layout);
  return mustStay ? { ...drawn, overlays: layout.overlays } : layout;
}

type DrawStack = (stack: readonly ShownScreen[]) => ReactNode;

export function NavigationView({ TabBar, Screen }: Props) {
  const layout = useLayout();
  const [firstLayout] = useState(layout);
  const { root, modals, overlays } = layout;
  const stacks = [
    ...('tabs' in root ? root.tabs.map(({ stack }) => stack) : [root]),
    ...modals.map(({ stack }) => stack),
  ];
  const hasJustLeft = useHasJustLeft([...stacks, overlays].flat().length);
  useEffect(() => reportVisibility(layout), [layout]);
  useEffect(() => onBack(handleBack), []);

  const draw = (screen: ShownScreen) => (
    <TapGuard isFirst={layout === firstLayout}>
      <Screen {...screen} />
    </TapGuard>
  );
  const drawStack: DrawStack = (stack) => (
    <StackView cards={stack.map((screen) => ({ id: screen.id, content: draw(screen) }))} />
  );
  const rootContent =
    'tabs' in root ? (
      <TabsView {...root} drawStack={drawStack}>
        <TabBar {...root} />
      </TabsView>
    ) : (
      drawStack(root)
    );
  const modalCards = modals.map(({ id, stack, transparent }) => ({ id, transparent, content: drawStack(stack) }));
  return (
    <View
      style={[styles.fill, hasJustLeft && styles.untouched]}
      onTouchStart={overlays.length > 0 ? undefined : reportTouch}
    >
      <StackView cards={[{ id: 'root', content: rootContent }, ...modalCards]} isCovered={overlays.length > 0} />
      {overlays.length > 0 && (
        <OverlayWindow>
          {overlays.map((overlay) => (
            <View key={overlay.id} style={StyleSheet.absoluteFill}>
              {draw(overlay)}
            </View>
          ))}
        </OverlayWindow>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  unselected: { display: 'none' },
  untouched: { pointerEvents: 'none' },
});
