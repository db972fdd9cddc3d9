/**
 * Shows one screen from the table in `screens.ts`. If the screen throws an error, or if its module can't be fetched, an
 * error message replaces only this screen. All other screens keep working.
 */
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { ActivityIndicatorStyled, Container, SafeAreaView, Text } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import { Component, type ComponentType, type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import type { ScreenEntry, ScreenProps } from '@/navigation/open';
import { canLeave, leave, type ShownScreen } from '@/platform/navigation/navigation';
import { isLoaded, type Load, loadComponent, ModuleNotLoaded } from './screenModules';
import { screens } from './screens';

/**
 * Returns the function that closes the screen, or undefined if the user can't close the screen. That is the case for
 * the PIN screen that locks the wallet, and for the first screen of a tab. Their error messages have no back button,
 * only a button for a retry.
 */
const closeHandlerOf = ({ id, leave: close }: ShownScreen) => close ?? (canLeave(id) ? () => leave(id) : undefined);

export function ScreenFrame(screen: ShownScreen) {
  const [attempt, setAttempt] = useState(0);
  return (
    <Boundary
      key={attempt}
      name={screen.name}
      fallback={(error) => (
        <Notice onBack={closeHandlerOf(screen)}>
          <Text role="alert" align="center">
            {t(error instanceof ModuleNotLoaded ? 'screen.notLoaded' : 'screen.failed')}
          </Text>
          <GradientButton text={t('settings.referral.retry')} onPress={() => setAttempt(attempt + 1)} />
        </Notice>
      )}
    >
      <Content {...screen} />
    </Boundary>
  );
}

interface BoundaryProps {
  name: string;
  fallback: (error: unknown) => ReactNode;
  children: ReactNode;
}

class Boundary extends Component<BoundaryProps, { error?: unknown }> {
  override state: { error?: unknown } = {};

  static getDerivedStateFromError = (error: unknown) => ({ error: error ?? new Error() });

  override componentDidCatch(error: unknown) {
    logError('navigation_error', error, { screen: this.props.name });
  }

  override render = () => (this.state.error ? this.props.fallback(this.state.error) : this.props.children);
}

const loadStoreFrame = () => import('./StoreFrame');

function Content(screen: ShownScreen) {
  const { id, name, props } = screen;
  const { load, ownsDisplay, isFirst } = screens[name as keyof typeof screens] as ScreenEntry;
  const [needsNoStore] = useState(() => isFirst && !isLoaded(loadStoreFrame));
  const Screen = useComponent(load as unknown as Load<ScreenProps>);
  const waiting = (
    <Notice onBack={closeHandlerOf(screen)}>
      <ActivityIndicatorStyled size="large" />
    </Notice>
  );
  if (!Screen) return waiting;
  const content = <Screen goBack={async () => (screen.leave ?? leave)(id)} {...props} componentId={id} />;
  if (needsNoStore) return ownsDisplay ? content : <SafeAreaView>{content}</SafeAreaView>;
  return (
    <WithStore ownsDisplay={ownsDisplay} waiting={waiting}>
      {content}
    </WithStore>
  );
}

function WithStore({ waiting, ...frame }: { ownsDisplay?: boolean; waiting: ReactNode; children: ReactNode }) {
  const StoreFrame = useComponent(loadStoreFrame);
  return StoreFrame ? <StoreFrame {...frame} /> : waiting;
}

/**
 * Returns the component that `load` imports, or undefined while a browser is still fetching the component's module.
 * Throws if that fails.
 */
function useComponent<Props>(load: Load<Props>): ComponentType<Props> | undefined {
  const [found, setFound] = useState(() => ({ file: loadComponent(load), error: undefined as unknown }));
  const { file, error } = found;
  useEffect(() => {
    if (!(file instanceof Promise)) return;
    file.then(
      (component) => setFound({ file: component, error: undefined }),
      (problem) => setFound({ file, error: problem }),
    );
  }, [file]);
  if (error) throw error;
  return file instanceof Promise ? undefined : file;
}

const Notice = ({ onBack, children }: { onBack?: () => void; children: ReactNode }) => (
  <SafeAreaView>
    <Container>
      <NavigationHeader onBack={onBack} />
      <View style={styles.notice}>{children}</View>
    </Container>
  </SafeAreaView>
);

const styles = StyleSheet.create({
  notice: { flex: 1, justifyContent: 'center', gap: Spacing.big, padding: Spacing.large },
});
