/** The frame of every step between the welcome and the open wallet: it scrolls above its one main action. */
import { Container } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import type { ReactNode } from 'react';
import { KeyboardAvoidingView, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

interface Props {
  header?: ReactNode;
  children: ReactNode;
  /** At the bottom, always in sight, above the keyboard too. */
  actions: ReactNode;
}

export const Step = ({ header, children, actions }: Props) => (
  <Container>
    <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={useSafeAreaInsets().top} style={styles.fill}>
      {header}
      <ScrollView
        contentContainerStyle={styles.content}
        keyboardDismissMode="on-drag"
        keyboardShouldPersistTaps="handled"
      >
        {children}
      </ScrollView>
      <View style={styles.actions}>{actions}</View>
    </KeyboardAvoidingView>
  </Container>
);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { flexGrow: 1, padding: Spacing.medium, paddingTop: Spacing.small },
  actions: { padding: Spacing.medium, gap: Spacing.small },
});
