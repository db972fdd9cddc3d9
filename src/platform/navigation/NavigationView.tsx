/** Draws the current layout: the root at the bottom, the modals above it, and the overlays on top. */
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
  /** Draws the screen with the given `name`. */
  Screen: ComponentType<ShownScreen>;
}

/**
 * Draws the tabs. The selected tab is drawn first and the others in the next frame, so that the user doesn't have to
 * wait for them. Tabs that aren't selected stay mounted but hidden.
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
 * Returns the layout to draw. While a window is appearing on an iPhone, this is the previous layout, so that the
 * window's screen isn't removed: otherwise an invisible window would remain and block all touches. Overlays are always
 * up to date, because they ask for the PIN.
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
