import { GradientButton } from '@ui/buttons';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { open } from '@/navigation/open';
import { askPin } from '@/navigation/pin';
import { useConstant } from '@/platform/useConstant';
import type { TransactionDetail } from '@/services/chains/transactionWords';
import { syncBalance } from '@/store/slices/accounts';
import { loadTransactionsRealm } from '@/store/slices/transactions';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { type SendContract, transactionStore } from '@/store/transactionStore';
import { latest } from '@/utils/latest';
import { resultOf } from '../shared/resultOf';
import { SpeedUpDialog } from './SpeedUpDialog';
import { prepareSpeedUp, resultAfterRefusal, type SpeedUp } from './speedUp';

/** Button that sends a pending transfer again with a higher fee, so that the transfer is mined sooner. */
export function SpeedUpButton({ detail }: { detail: TransactionDetail }) {
  const dispatch = useAppDispatch();
  const { family, currentAddress } = useAppSelector((state) => state.assetControl);
  const [isOpen, setOpen] = useState(false);
  const [speedUp, setSpeedUp] = useState<SpeedUp | null>(null);
  const [isSubmitting, setSubmitting] = useState(false);
  const newRequest = useConstant(latest);

  async function ask() {
    if (!currentAddress) return;
    const isLatest = newRequest();
    setSpeedUp(null);
    setOpen(true);
    const answer = await dispatch(prepareSpeedUp(detail, family, currentAddress));
    if (isLatest()) setSpeedUp(answer);
  }

  async function submit(contract: SendContract, pin: string) {
    setSubmitting(true);
    // Continues even if this button disappears because the pending transfer is mined meanwhile. The user still sees the
    // result.
    const { kind, reason } = await transactionStore.submit(contract, pin, family);
    const result = kind === 'failed' ? await resultAfterRefusal(detail, family) : resultOf(kind, reason);
    setSubmitting(false);
    // Reloads the list from the database, because the new status of the pending transfer was only written there.
    dispatch(loadTransactionsRealm(family, contract.from.address));
    void dispatch(syncBalance(contract.from.address, family, String(family), { forceUpdate: true }));
    open('transactionresult', { ...result, forceDismissAll: true, onClose: () => {} });
  }

  function confirm(contract: SendContract) {
    setOpen(false);
    void askPin((pin) => submit(contract, pin));
  }

  return (
    <View style={styles.footer}>
      <GradientButton
        text={t('transactionDetail.speedUp')}
        testID="replace-button"
        disabled={isSubmitting}
        loading={isSubmitting}
        onPress={ask}
      />
      <SpeedUpDialog visible={isOpen} speedUp={speedUp} onConfirm={confirm} onCancel={() => setOpen(false)} />
    </View>
  );
}

const styles = StyleSheet.create({ footer: { padding: 16 } });
