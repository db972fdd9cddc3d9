import { FadeIn } from '@ui/feedback';
import { Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';

const SHOWN_FOR = 15_000;

/** Points a new user to the header's button for more accounts. */
export function AddAccountsTooltip({ enable }: { enable: boolean }) {
  const [shown, setShown] = useState(enable);
  const { container } = useTheme().balance.tooltip;

  useEffect(() => {
    setShown(enable);
    const timer = setTimeout(setShown, SHOWN_FOR, false);
    return () => clearTimeout(timer);
  }, [enable]);

  return shown ? (
    <FadeIn duration={1000} style={styles.place}>
      <ToolTipArrow color={container} />
      <Touchable onPress={() => setShown(false)} style={[styles.bubble, { backgroundColor: container }]}>
        <Text size="xsmall">{t('portfolio.addAccountsHere')}</Text>
      </Touchable>
    </FadeIn>
  ) : null;
}

const ToolTipArrow = ({ color }: { color: string }) => <View style={[styles.arrow, { borderBottomColor: color }]} />;

const styles = StyleSheet.create({
  /** Right under the header's last button. What lies beside the bubble can be pressed. */
  place: {
    position: 'absolute',
    zIndex: 1,
    left: '35%',
    right: '1%',
    top: 46,
    alignItems: 'flex-end',
    pointerEvents: 'box-none',
  },
  bubble: {
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderRadius: 8,
    boxShadow: '0px 4px 16px rgba(0, 0, 0, 0.35)',
  },
  arrow: {
    marginRight: 24,
    borderLeftWidth: 8,
    borderRightWidth: 8,
    borderBottomWidth: 10,
    borderColor: 'transparent',
  },
});
