import { Text } from '@ui/kit';
import { Badge } from '@ui/sendSummary';
import { StyleSheet, View } from 'react-native';

/** Marks the button that it shares a view with: a press tells what is in the way. */
export const ButtonBadge = ({ showAlert }: { showAlert: boolean }) =>
  showAlert && (
    <View style={styles.button}>
      <Badge animation="fadeIn">
        <Text color="white">!</Text>
      </Badge>
    </View>
  );

const styles = StyleSheet.create({ button: { ...StyleSheet.absoluteFill, pointerEvents: 'none' } });
