/*
 * Shows a warning icon and a short text that together form one button, which is disabled while
 * `isLoading` so that a second press can't start another refresh.
 */
import { CVIcon, Text, Touchable } from '@ui/kit';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';

/** Notice that the amounts on the screen are outdated or missing. Pressing the notice refreshes them. */
export const NotUpdated = ({ isLoading, onPress }: { isLoading: boolean; onPress: () => void }) => (
  <Touchable disabled={isLoading} hitSlop={12} onPress={onPress} testID="not-updated" style={styles.notice}>
    <CVIcon name="error" size={16} color="common.warningText" />
    <Text
      size="tiny"
      font="regular"
      color="home.header.criptoDescription"
      numberOfLines={1}
      adjustsFontSizeToFit
      minimumFontScale={0.5}
      style={styles.text}
    >
      {t('home.notUpdated')}
    </Text>
  </Touchable>
);

/**
 * `flex-start` keeps the pressable area as wide as its content. `flexShrink` limits the text to
 * the space left, which makes its font shrink.
 */
const styles = StyleSheet.create({
  notice: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: 6 },
  text: { flexShrink: 1 },
});
