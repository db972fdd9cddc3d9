import { AlertModal } from '@ui/feedback';
import { Text } from '@ui/kit';
import { LabeledToggle } from '@ui/toggles';
import { useState } from 'react';
import { View } from 'react-native';
import { t } from '@/i18n/translator';
import { statusStore } from '@/wallet/status/statusStore';

/** Before the checkout on iPhones: whoever pays with Apple Pay may be asked for more. It is left through its button. */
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
