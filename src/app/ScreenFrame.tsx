/** Draws one screen of the table. When it fails, or its file can't be fetched, that is told in its place alone. */
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { ActivityIndicatorStyled, Container, SafeAreaView, Text } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import { Component, type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import type { ScreenEntry } from '@/navigation/open';
import { canLeave, leave, type ShownScreen } from '@/platform/navigation/navigation';
import { StatusMessage } from './StatusMessage';
import { findScreen, MissingFile, type ScreenComponent } from './screenFiles';
import { screens } from './screens';

/** The lock and the roots lead nowhere: there the user can only try again. */
const wayBack = ({ id, leave: close }: ShownScreen) => close ?? (canLeave(id) ? () => leave(id) : undefined);

export function ScreenFrame(screen: ShownScreen) {
  const [attempt, setAttempt] = useState(0);
  return (
    <Boundary
      key={attempt}
      name={screen.name}
      fallback={(error) => (
        <Notice onBack={wayBack(screen)}>
          <Text role="alert" align="center">
            {t(error instanceof MissingFile ? 'screen.notLoaded' : 'screen.failed')}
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

function Content(screen: ShownScreen) {
  const { id, name, props } = screen;
  const Screen = useScreenFile(name);
  if (!Screen) {
    return (
      <Notice onBack={wayBack(screen)}>
        <ActivityIndicatorStyled size="large" />
      </Notice>
    );
  }
  const content = <Screen goBack={async () => (screen.leave ?? leave)(id)} {...props} componentId={id} />;
  const { ownsDisplay } = screens[name as keyof typeof screens] as ScreenEntry;
  if (ownsDisplay) return content;
  return (
    <SafeAreaView>
      <StatusMessage />
      {content}
    </SafeAreaView>
  );
}

/** Nothing while the file is on its way. */
function useScreenFile(name: string) {
  const [file, setFile] = useState<{ screen?: ScreenComponent | Promise<ScreenComponent>; error?: unknown }>(() => ({
    screen: findScreen(name),
  }));
  const { screen, error } = file;
  useEffect(() => {
    if (!(screen instanceof Promise)) return;
    screen.then(
      (found) => setFile({ screen: found }),
      (problem) => setFile({ error: problem }),
    );
  }, [screen]);
  if (error) throw error;
  return screen instanceof Promise ? undefined : screen;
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
