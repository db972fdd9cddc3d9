import { AlertModal } from '@ui/feedback';
import { Text } from '@ui/kit';
import { LabeledToggle } from '@ui/toggles';
import { useState } from 'react';
import { View } from 'react-native';
import { t } from '@/i18n/translator';
import { statusStore } from '@/wallet/status/statusStore';

/**
 * Notice that appears on iPhones before the checkout page. Says that Apple Pay may ask for more personal details. The
 * user can close the notice only with its button.
 */
export function ApplePayNotice({ isOpen, onRead }: { isOpen: boolean; onRead: () => void }) {
  const [isLast, setLast] = useState(false);
  return (
    <AlertModal
      showModal={isOpen}
      title={t('buyCrypto.applePay.title')}
      message={
        <View>
          <Text size="smaller" font="regular" lineHeight={20} align="center" color="common.quietText">
            {t('buyCrypto.applePay.message')}
          </Text>
          <LabeledToggle label={t('explainFee.toggle')} value={isLast} onSyncPress={setLast} paddingY="small" />
        </View>
      }
      buttonText={t('explainFee.button')}
      onPress={() => {
        statusStore.showAppePayAlert = !isLast;
        onRead();
      }}
    />
  );
}
