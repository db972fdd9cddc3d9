/** Draws the layout: the root, modals over it, overlays over everything. */
import { type ComponentType, type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { onBack } from '../back';
import type { ScreenProps, ShownScreen, Tabs } from './layout';
import { currentLayout, handleBack, registeredComponent, reportVisibility, subscribeLayout } from './navigation';
import { OverlayWindow } from './OverlayWindow';
import { StackView } from './StackView';
import { TapGuard } from './TapGuard';

function Screen({ screen }: { screen: ShownScreen }) {
  const Component: ComponentType<ScreenProps> = registeredComponent(screen.name);
  return (
    <TapGuard>
      <Component {...screen.props} componentId={screen.id} />
    </TapGuard>
  );
}

const cardsOf = (stack: readonly ShownScreen[]) =>
  stack.map((screen) => ({ id: screen.id, content: <Screen screen={screen} /> }));

/** The other tabs are made once the first one has been shown; covered ones stay alive. */
function TabsView({ tabs, selected, children }: Tabs & { children: ReactNode }) {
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
                <StackView cards={cardsOf(stack)} />
              </View>
            ),
        )}
      </View>
      {!tabs[selected]?.stack.at(-1)?.hidesTabs && children}
    </View>
  );
}

export function NavigationView({ TabBar }: { TabBar: ComponentType<Tabs> }) {
  const layout = useSyncExternalStore(subscribeLayout, currentLayout);
  const { root, modals, overlays } = layout;
  useEffect(() => reportVisibility(layout), [layout]);
  useEffect(() => onBack(handleBack), []);

  const rootContent =
    'tabs' in root ? (
      <TabsView {...root}>
        <TabBar {...root} />
      </TabsView>
    ) : (
      <StackView cards={cardsOf(root)} />
    );
  const modalCards = modals.map(({ id, stack, transparent }) => ({
    id,
    transparent,
    content: <StackView cards={cardsOf(stack)} />,
  }));
  return (
    <View style={styles.fill}>
      <StackView cards={[{ id: 'root', content: rootContent }, ...modalCards]} isCovered={overlays.length > 0} />
      {overlays.length > 0 && (
        <OverlayWindow>
          {overlays.map((overlay) => (
            <View key={overlay.id} style={StyleSheet.absoluteFill}>
              <Screen screen={overlay} />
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
});
