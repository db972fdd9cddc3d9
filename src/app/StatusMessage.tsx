import { Text } from '@ui/kit';
import { StyleSheet, View } from 'react-native';
import { useAppSelector } from '@/store/store';

/** A message from the company behind the app to all users, for example that a blockchain is down. */
export function StatusMessage() {
  const { isSystemStatusActive, statusMessage, statusColor, messageColor } = useAppSelector(
    ({ globals }) => globals.remoteConfig,
  );
  return isSystemStatusActive ? (
    <View role="status" style={[styles.strip, { backgroundColor: statusColor || '#0B0B1E' }]}>
      <Text font="regular" size="tiny" align="center" style={{ color: messageColor || '#FFFFFF' }}>
        {statusMessage}
      </Text>
    </View>
  ) : null;
}

const styles = StyleSheet.create({ strip: { padding: 8 } });
