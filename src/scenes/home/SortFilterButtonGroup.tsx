import { CVIcon, Touchable, View } from '@ui/kit';
import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet } from 'react-native';

/** Box beside the search field that contains the sort button and the filter button. */
export const SortFilterButtonGroup = ({ children }: { children: ReactNode }) => (
  <View vertical background="home.body.buttonGroupBackground" borderRadius={8} style={styles.group}>
    {children}
  </View>
);

interface ButtonProps {
  icon: ComponentProps<typeof CVIcon>['name'];
  label: string;
  testID: string;
  onPress: () => void;
}

export const GroupButton = ({ icon, label, testID, onPress }: ButtonProps) => (
  <Touchable testID={testID} aria-label={label} onPress={onPress} style={styles.button}>
    <CVIcon name={icon} size={20} color="home.body.inputIcon" />
  </Touchable>
);

const styles = StyleSheet.create({
  /** Same vertical margin as the search field beside this group, so that both are equally high. */
  group: { overflow: 'hidden', alignSelf: 'stretch', marginVertical: 6 },
  button: { width: 48, alignItems: 'center', justifyContent: 'center' },
});
