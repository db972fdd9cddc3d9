/*
 * Draws the bar of five buttons for back, forward, home, bookmark and account. It keeps no state:
 * the props decide which buttons are enabled, and each press goes straight to a callback. The bar
 * grows with the safe area at the bottom of the screen, while the buttons keep their height.
 */
import { CVIcon, Touchable } from '@ui/kit';
import { COIN, type CoinId } from '@wallet-sdk/coins';
import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import ethPicture from '@/assets/coins/eth.svg';
import tronPicture from '@/assets/coins/trx.svg';
import { deviceOS } from '@/platform/device';
import { Picture } from '@/platform/Picture';
import { useTerms, useTheme } from '../base/contexts';
import { ifIphoneX } from '../base/device';

/** Height of the buttons in the bar below the page. @public */
export const WRAP_HEIGHT = 45;

interface Props {
  /** True while the sign card covers the page and this bar. Screen readers then ignore the bar. */
  isCovered: boolean;
  /** Chain of the current account. */
  family?: CoinId;
  /** True while a page is shown, false on the start page. */
  browserMode: boolean;
  /**
   * Has an effect only while `browserMode` is true; the same goes for `canGoForward`.
   */
  canGoBack: boolean;
  canGoForward: boolean;
  /**
   * Disables the forward and bookmark buttons, but not back, home or account, so the user can
   * still leave a page that loads slowly.
   */
  isLoading: boolean;
  isBookmark: boolean;
  onGoBack: () => void;
  onGoForward: () => void;
  onIconPress: () => void;
  /**
   * Called for adding as well as removing; the caller has to tell them apart by its own bookmark
   * state.
   */
  onBookmark: () => void;
  onChangeAccountPress: () => void;
}

/**
 * Any `family` other than `COIN.ETH`, even a missing one, gets the TRON picture on the account
 * button.
 */
export function BrowserFooter({ family, browserMode, isLoading, isBookmark, ...props }: Props) {
  const { get } = useTerms();
  const { background } = useTheme().theme.browser.footer;
  const { bottom } = useSafeAreaInsets();
  // The style below takes the larger of this value and `WRAP_HEIGHT + bottom`, so that the inset
  // doesn't cut into the buttons. With an inset of 34, 45 + 34 = 79 exceeds both iOS values; with
  // no inset outside iOS, the bar is 45 high.
  const minHeight = deviceOS === 'ios' ? ifIphoneX(76, 56) : WRAP_HEIGHT;
  return (
    <View
      role="toolbar"
      aria-hidden={props.isCovered}
      style={[styles.bar, { backgroundColor: background, minHeight: Math.max(minHeight, WRAP_HEIGHT + bottom) }]}
    >
      <Button
        icon="arrow-line-left"
        name={get('buttons.back')}
        onPress={props.onGoBack}
        disabled={!browserMode || !props.canGoBack}
        testID="browser-footer-go-back-btn"
      />
      <Button
        icon="arrow-line-right"
        name={get('buttons.forward')}
        onPress={props.onGoForward}
        disabled={!browserMode || isLoading || !props.canGoForward}
        testID="browser-footer-go-forward-btn"
      />
      <Button
        icon="zel-logo"
        name={get('buttons.home')}
        onPress={props.onIconPress}
        testID="browser-footer-go-home-btn"
      />
      <Button
        icon={isBookmark ? 'favorited' : 'favorite'}
        name={isBookmark ? get('buttons.removeFavorite') : get('buttons.addFavorite')}
        onPress={props.onBookmark}
        disabled={!browserMode || isLoading}
        testID="browser-header-bookmark-btn"
      />
      <Button
        icon="wallet"
        name={get('header.menu.changeAccount')}
        onPress={props.onChangeAccountPress}
        testID="browser-footer-change-account-btn"
      >
        <Picture source={family === COIN.ETH ? ethPicture : tronPicture} style={styles.family} />
      </Button>
    </View>
  );
}

/**
 * `name` is required because the button shows only an icon, and screen readers need a label.
 */
interface ButtonProps extends ComponentProps<typeof Touchable> {
  icon: ComponentProps<typeof CVIcon>['name'];
  name: string;
}

/**
 * The label and style come after the spread, so a caller can't override them. Children are drawn
 * after the icon and therefore lie on top of it.
 */
const Button = ({ icon, name, children, ...button }: ButtonProps) => (
  <Touchable {...button} aria-label={name} style={styles.button}>
    <CVIcon name={icon} size={22} color={button.disabled ? 'browser.footer.iconDisabled' : 'browser.footer.icon'} />
    {children as ComponentProps<typeof View>['children']}
  </Touchable>
);

/**
 * `flex: 1` gives the buttons equal widths. The chain's picture is positioned absolutely so that
 * it doesn't push the wallet icon off centre; the transform moves it 10 to the right and 8 up.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row' },
  button: { flex: 1, height: WRAP_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  family: {
    position: 'absolute',
    width: 12,
    height: 12,
    borderRadius: 4,
    transform: [{ translateX: 10 }, { translateY: -8 }],
  },
});
