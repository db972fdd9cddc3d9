/** Set-up step in which the user can enter the referral code of the friend who recommended the wallet. */
import { GradientButton, SecondaryButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { LabeledTextInput } from '@ui/inputs';
import { InputError, Text } from '@ui/kit';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { linkCode } from '@/store/slices/referral';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { statusStore } from '@/wallet/status/statusStore';
import { SkipArrowButton } from './SkipArrowButton';
import { Step } from './Step';
import { useOnce } from './useOnce';

/**
 * Only newly created wallets get this step, after the security notice. A restored wallet goes
 * straight on to the offer of biometry.
 */
export default function AddReferralCodeScreen({ onSuccess }: { onSuccess: () => void }) {
  const dispatch = useAppDispatch();
  // Comes from the store and not from local state. While it is true, the main button is disabled
  // and the code can't be edited.
  const isLoading = useAppSelector(({ referral }) => referral.isLoadingLink);
  // The function is run for the first render only. A code that is already in the status store
  // fills the field, and later changes there don't overwrite what the user types.
  const [code, setCode] = useState(() => statusStore.referral);
  const [codeError, setCodeError] = useState('');
  const finish = useOnce(onSuccess);
  // Disables the back key: the wallet exists by now, so the previous steps can't be repeated.
  useBackKey(() => {});

  // Used by the main button and by the keyboard's submit key. The step is left only if the code
  // was linked. Otherwise it stays open with a message.
  async function confirm() {
    // Tells a refused code from a request that got no answer. If the callback gets false, the flag
    // is true and the validation error stays. If the callback isn't called at all, the flag is
    // still false after the dispatch and the general error is shown. Each attempt has its own
    // flag.
    let isAnswered = false;
    await dispatch(
      linkCode(code, (linked) => {
        isAnswered = true;
        if (linked) finish();
        else setCodeError(t('addReferralCode.validationError'));
      }),
    );
    // Has to come after the await, because before that a missing answer can't be told from one
    // that is still due.
    if (!isAnswered) setCodeError(t('error.notUpdated'));
  }

  // Leaves without sending anything, even if the user has typed a code. The setting is awaited
  // first, so the next step doesn't open before that call is done.
  async function skip() {
    await statusStore.setShouldShowReferralToast(false);
    // Drops the code that the field was filled from, so that a later read of the status store
    // doesn't find it again.
    statusStore.referral = '';
    finish();
  }

  return (
    <Step
      header={
        <NavigationHeader
          title={t('addReferralCode.pageTitle')}
          rightComponent={<SkipArrowButton onPress={skip} testSkipBtn="add-biometry-skip-button" />}
        />
      }
      actions={
        <>
          <GradientButton
            text={t('addReferralCode.enableButton')}
            loading={isLoading}
            disabled={isLoading}
            onPress={confirm}
            testID="create-wallet-btn"
          />
          <SecondaryButton
            full
            onPress={skip}
            containerProps={{ backgroundColor: 'transparent' }}
            textColor="common.text"
            testID="restore-wallet-btn"
          >
            {t('addReferralCode.skipButton')}
          </SecondaryButton>
        </>
      }
    >
      <View style={styles.content}>
        <Text role="heading" size="medium" align="center">
          {t('addReferralCode.title')}
        </Text>
        <Text font="regular" size="smaller" align="center" color="common.quietText">
          {t('addReferralCode.subtitle')}
        </Text>
        <LabeledTextInput
          align="left"
          placeholder={t('addReferralCode.inputCode')}
          value={code}
          onChangeText={setCode}
          editable={!isLoading}
          onSubmitEditing={confirm}
        />
        {codeError !== '' && <InputError role="alert">{codeError}</InputError>}
      </View>
    </Step>
  );
}

const styles = StyleSheet.create({ content: { paddingTop: 60, gap: 12 } });
