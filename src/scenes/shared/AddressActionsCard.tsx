/** Dialog with the actions for an account or a contact, such as editing it or copying its address. */

import { Backdrop } from '@ui/feedback';
import type { IconName } from '@ui/icons/CVIcon';
import { CVIcon, Gradient, Row, Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { Toggle } from '@ui/toggles';
import { getAdjustedFontSize } from '@ui/tokens';
import { StyleSheet, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translator';
import { Modal } from '@/platform/navigation/Modal';
import { IconSquareButton } from './IconSquareButton';

/**
 * The order of the entries is the order of the buttons on the card. `as const` keeps each action
 * name as a literal type, which `AddressAction` is derived from, while `satisfies` still checks
 * the text keys and icon names.
 */
const OPTIONS = [
  { action: 'add', text: 'settings.addressBook.shared.addToContacts', icon: 'notebook' },
  { action: 'transactions', text: 'settings.addressBook.shared.transactions', icon: 'transfer' },
  { action: 'edit', text: 'settings.addressBook.shared.edit', icon: 'edit' },
  { action: 'delete', text: 'settings.addressBook.shared.delete', icon: 'delete' },
  { action: 'copy', text: 'settings.addressBook.shared.copy', icon: 'copy' },
] as const satisfies readonly { action: string; text: TextKey; icon: IconName }[];

/**
 * A new entry in `OPTIONS` extends this union, and with it the keys that `actions` accepts.
 */
type AddressAction = (typeof OPTIONS)[number]['action'];

interface Props {
  /** Called when the user presses the close button, the back key or the area around the card. */
  onClose: () => void;
  /** What each button does. Buttons without a function aren't shown. */
  actions: Partial<Record<AddressAction, () => void>>;
  /** The two switches for an account of the user. Not set for a contact. */
  toggles?: {
    /**
     * The first switch shows the opposite: it is on while this is false. While this is true, the
     * second switch is disabled and its label is dimmed.
     */
    isHidden: boolean;
    /**
     * Passed to the second switch unchanged even while the account is hidden, so the switch can be
     * on and disabled at the same time.
     */
    isShownOnHome: boolean;
    /**
     * Gets no argument, so the parent has to work out the new state from the current `isHidden`.
     */
    onToggleHide: () => void;
    onToggleShowOnHome: () => void;
  };
}

/** Shows the dialog while `visible` is true. */
export const AddressActionsCard = ({ visible, ...card }: Props & { visible: boolean }) => (
  <Modal
    aria-label={t('settings.addressBook.actionModalTitle')}
    visible={visible}
    transparent
    statusBarTranslucent
    animationType="fade"
    onRequestClose={card.onClose}
  >
    {visible && <Card {...card} />}
  </Modal>
);

/**
 * Mounted only while the dialog is visible, so it is built anew each time the dialog opens.
 * `toggles` decides the layout: with it, the card has a close button and two switches; without it,
 * just the heading and the round buttons.
 */
function Card({ onClose, actions, toggles }: Props) {
  const { container, showToggleBorder } = useTheme().components.actions;
  // Shared by both switch rows. The border colour depends on the theme, so it can't be part of the
  // static `styles`.
  const row = [styles.toggle, { borderColor: showToggleBorder }];
  return (
    <Backdrop onPress={onClose} style={styles.screen} windowStyle={styles.window}>
      <View style={[styles.card, { backgroundColor: container }]}>
        {toggles && (
          <View style={styles.close}>
            <IconSquareButton
              icon="close"
              iconSize={20}
              aria-label={t('review.submitReview.closeButton')}
              onPress={onClose}
            />
          </View>
        )}
        <Text role="heading" align="center" size="xsmall">
          {t('settings.addressBook.actionModalTitle')}
        </Text>
        <Row style={styles.actions}>
          {OPTIONS.map(({ action, text, icon }) => {
            // Undefined if the parent left this action out. The expression below then yields
            // undefined, for which React draws nothing.
            const onPress = actions[action];
            // Pressing a button runs just the parent's function. The card doesn't call `onClose`
            // here, so that function must also close the dialog if it should disappear.
            return onPress && <RoundActionButton key={action} text={t(text)} icon={icon} onPress={onPress} />;
          })}
        </Row>
        {toggles && (
          <>
            <View style={row}>
              <Text size="xsmall">{t('settings.addressBook.shared.showAccount')}</Text>
              <Toggle
                name={t('settings.addressBook.shared.showAccount')}
                value={!toggles.isHidden}
                onSyncPress={toggles.onToggleHide}
              />
            </View>
            <View style={row}>
              <Text size="xsmall" opacity={toggles.isHidden ? 0.5 : 1}>
                {t('settings.addressBook.shared.showOnHome')}
              </Text>
              <Toggle
                name={t('settings.addressBook.shared.showOnHome')}
                value={toggles.isShownOnHome}
                disabled={toggles.isHidden}
                onSyncPress={toggles.onToggleShowOnHome}
              />
            </View>
          </>
        )}
      </View>
    </Backdrop>
  );
}

interface ButtonProps {
  text: string;
  icon: IconName;
  onPress: () => void;
}

/**
 * The ring around the icon is the edge of the gradient disc, which shows because the plain disc on
 * top of it is slightly smaller.
 */
const RoundActionButton = ({ text, icon, onPress }: ButtonProps) => (
  <Touchable onPress={onPress} style={styles.action}>
    <Gradient start={{ x: 0.2, y: 0.2 }} style={styles.disc}>
      <View style={[styles.innerDisc, { backgroundColor: useTheme().components.actions.buttonBg }]}>
        <CVIcon name={icon} size={19} />
      </View>
    </Gradient>
    <Text numberOfLines={1} textTransform="uppercase" color="components.actions.title" style={styles.caption}>
      {text}
    </Text>
  </Touchable>
);

/**
 * Diameter of the gradient disc, in pixels. The inner disc measures 0.95 * 49 = 46.55, which
 * leaves a ring about 1.2 pixels wide.
 */
const DISC = 49;

/**
 * `close` is taken out of the layout so that it doesn't push the heading down, and its `zIndex`
 * keeps it above the heading, which is drawn later.
 */
const styles = StyleSheet.create({
  screen: { justifyContent: 'flex-end', paddingBottom: 24 },
  window: { width: '90%' },
  card: { borderRadius: 8, paddingVertical: 24, paddingHorizontal: 16 },
  close: { position: 'absolute', zIndex: 1, top: 14, right: 16 },
  actions: { marginTop: 24, marginBottom: 8 },
  action: { flex: 1, alignItems: 'center', gap: 8 },
  disc: { width: DISC, height: DISC, borderRadius: DISC / 2, alignItems: 'center', justifyContent: 'center' },
  innerDisc: {
    width: 0.95 * DISC,
    height: 0.95 * DISC,
    borderRadius: DISC / 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  caption: { fontSize: getAdjustedFontSize(10), letterSpacing: 0.4 },
  toggle: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderTopWidth: 1,
    marginTop: 16,
    paddingTop: 16,
  },
});
