import { Text } from '@ui/kit';
import { Badge } from '@ui/sendSummary';
import { StyleSheet, View } from 'react-native';

/**
 * Puts an exclamation mark on a button if something prevents its action. Pressing the button then explains the problem.
 * Must be in the same view as the button.
 */
export const ButtonBadge = ({ showAlert }: { showAlert: boolean }) =>
  showAlert && (
    <View style={styles.button}>
      <Badge animation="fadeIn">
        <Text color="white">!</Text>
      </Badge>
    </View>
  );

const styles = StyleSheet.create({ button: { ...StyleSheet.absoluteFill, pointerEvents: 'none' } });
