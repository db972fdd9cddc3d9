/** The frame of every step between the welcome and the open wallet: it scrolls above its one main action. */
import { Container } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

interface Props {
  header?: ReactNode;
  children: ReactNode;
  /** At the bottom, always in sight. */
  actions: ReactNode;
}

export const Step = ({ header, children, actions }: Props) => (
  <Container>
    {header}
    <ScrollView
      contentContainerStyle={styles.content}
      keyboardDismissMode="on-drag"
      keyboardShouldPersistTaps="handled"
    >
      {children}
    </ScrollView>
    <View style={styles.actions}>{actions}</View>
  </Container>
);

const styles = StyleSheet.create({
  content: { flexGrow: 1, padding: Spacing.medium, paddingTop: Spacing.small },
  actions: { padding: Spacing.medium, gap: Spacing.small },
});
