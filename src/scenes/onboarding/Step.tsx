/** Layout that all set-up steps share: a header, content that scrolls, and buttons at the bottom. */
import { Container } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import type { ReactNode } from 'react';
import { KeyboardAvoidingView, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

interface Props {
  header?: ReactNode;
  children: ReactNode;
  /** Buttons at the bottom. They stay visible, even while the keyboard is open. */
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
