/**
 * Components that show an error: `RetryErrorBox` has a message and a retry button, `ErrorText` is only a text, and
 * `Badge` is a red marker.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import { FittingText } from '@/platform/FittingText';
import { FadeIn, SyncButton } from '../feedback';
import { CVIcon, Text, Touchable, View } from '../kit';
import { styled } from '../kit/styled';
import { Colors, type Theme } from '../theme';

interface Props {
  message: string;
  onPress?: () => void;
  /** True while the retry is running. */
  isLoading?: boolean;
}

/**
 * Default for `onPress`, so the retry button is shown and can be pressed even if the caller passes
 * no handler.
 */
const doNothing = () => {};

/**
 * The caller owns the loading state. While `isLoading` is true the button is disabled, so a second
 * press can't start another retry, and `aria-busy` tells screen readers that work is going on. The
 * role "alert" lets them announce the message when it appears.
 */
export const RetryErrorBox = ({ message, onPress = doNothing, isLoading = false }: Props) => (
  <View marginY={16}>
    <View align="center">
      <CVIcon name="error" size={40} color={Colors.brightRed} />
    </View>
    <Text role="alert" align="center" size="xsmall" lineHeight={16} style={{ marginTop: 14 }}>
      {message}
    </Text>
    <Touchable disabled={isLoading} aria-busy={isLoading} onPress={onPress} testID="sync-button" style={styles.retry}>
      <SyncButton loading={isLoading} />
      <Text
        font="bold"
        textTransform="uppercase"
        color="send.rightButton"
        size="xsmall"
        lineHeight={16}
        letterSpacing={0.6}
      >
        {t('swap.retry')}
      </Text>
    </Touchable>
  </View>
);

/**
 * The style is a function of the theme, so the text takes the error colour of the theme it is
 * given instead of a fixed red.
 */
export const ErrorText = styled(FittingText, {
  fixed: ({ common }: Theme) => ({
    fontFamily: 'Rubik-Medium',
    fontSize: 12,
    color: common.errorText,
    marginBottom: 10,
  }),
});

interface BadgeProps {
  /**
   * Without it the badge appears at once. Both variants use the same style, so the position and
   * size don't depend on the animation.
   */
  animation?: 'fadeIn';
  children: ReactNode;
}

/** A red marker in the corner of its parent. */
export const Badge = ({ animation, children }: BadgeProps) =>
  animation ? <FadeIn style={styles.badge}>{children}</FadeIn> : <View style={styles.badge}>{children}</View>;

/**
 * The badge is positioned absolutely, so it takes no space in its parent and lies over the content
 * there. Its size is fixed at 26 by 26, which leaves room for a short text or a small icon.
 */
const styles = StyleSheet.create({
  retry: { flexDirection: 'row', alignItems: 'center', alignSelf: 'center', marginTop: 16, paddingRight: 16 },
  badge: {
    position: 'absolute',
    right: 10,
    top: 12,
    width: 26,
    height: 26,
    borderRadius: 4,
    backgroundColor: Colors.brightRed,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
