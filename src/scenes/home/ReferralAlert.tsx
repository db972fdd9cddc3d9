/*
 * Five seconds after mounting, the component asks `statusStore` whether a referral has to be
 * announced. If so, the translated text goes into `message`, which both opens the dialog and fills
 * its first paragraph. Pressing the button sets `message` back to null, which closes the dialog.
 */
import { AlertModal } from '@ui/feedback';
import { Text } from '@ui/kit';
import { useEffect, useState } from 'react';
import { t } from '@/i18n/translator';
import { statusStore } from '@/wallet/status/statusStore';

const DELAY = 5_000;

/** Tells a user who came to the wallet through a referral which code was used. Appears once for each code. */
export function ReferralAlert() {
  const [message, setMessage] = useState<string | null>(null);

  useEffect(() => {
    const timer = setTimeout(async () => {
      const { show, isAlreadyReferred, code } = await statusStore.shouldShowReferralToast();
      if (!show) return;
      setMessage(t(isAlreadyReferred ? 'portfolio.referralAlertIsReferred' : 'portfolio.referralAlertText1', { code }));
      // Comes after `setMessage`, and is skipped when `show` is false, so the store is written
      // just for a code that was announced.
      await statusStore.setShouldShowReferralToast(false, true, code);
    }, DELAY);
    // Unmounting before the delay ends drops the check, so nothing is read or stored.
    return () => clearTimeout(timer);
  }, []);

  return (
    <AlertModal
      showModal={message !== null}
      title={t('portfolio.referralAlertTitle')}
      message={
        <>
          <Paragraph>{message}</Paragraph>
          <Paragraph>{t('portfolio.referralAlertText2')}</Paragraph>
        </>
      }
      buttonText={t('portfolio.referralAlertButtonText')}
      onPress={() => setMessage(null)}
    />
  );
}

const Paragraph = ({ children }: { children: string | null }) => (
  <Text font="regular" size="smaller" align="center" lineHeight={21} marginTop="small">
    {children}
  </Text>
);
