/** The last step of the rating dialog: thanks the user. After five stars, it also offers to open the app store. */
import { Text } from '@ui/kit';
import { APPLE_STORE_URL, PLAY_STORE_URL } from '@/config/links';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { deviceOS } from '@/platform/device';
import { openLink } from '@/platform/links';
import { Card, MainButton } from './parts';

interface Props {
  onClose: () => void;
}

/**
 * Shown by `ReviewModal` for one to four stars, that is, for a rate below 4.
 */
export const SubmitReview = ({ onClose }: Props) => (
  <Card title={t('review.submitReview.title')} subtitle={t('review.submitReview.subtitle')}>
    <Text font="regular" size="smaller" lineHeight={20} color="components.review.text">
      {t('review.submitReview.message')}
    </Text>
    <MainButton text={t('review.submitReview.closeButton')} onPress={onClose} />
  </Card>
);

/**
 * Shown for five stars. Opening the store doesn't close the dialog; only the second button calls
 * `onClose`.
 */
export function StrongSubmitReview({ onClose }: Props) {
  // Label key and link are chosen together so that they can't get out of step. Every platform
  // other than Android gets the App Store. `as const` keeps the key a literal type, which `t` can
  // check, instead of widening it to string.
  const [name, url] =
    deviceOS === 'android'
      ? (['review.strongSubmitReview.playStore', PLAY_STORE_URL] as const)
      : (['review.strongSubmitReview.appStore', APPLE_STORE_URL] as const);
  const store = t(name);
  // The rejection is caught here, so a link that fails to open is logged and the dialog stays
  // usable.
  const openStore = () => openLink(url).catch((error) => logError('pe_redirect_to_store', error));
  return (
    <Card title={t('review.strongSubmitReview.title')} subtitle={t('review.strongSubmitReview.subtitle', { store })}>
      <MainButton text={t('review.strongSubmitReview.redirectStore', { store })} onPress={openStore} />
      <MainButton text={t('review.strongSubmitReview.closeButton')} onPress={onClose} />
    </Card>
  );
}
