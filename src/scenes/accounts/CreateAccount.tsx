/** Screen that adds accounts: derived from the wallet's mnemonic, from a private key, or an address to watch. */
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { Container, Text } from '@ui/kit';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { askPin } from '@/navigation/pin';
import { showAlert } from '@/platform/dialogs';
import { dismissAllModals } from '@/platform/navigation/navigation';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { openBalance } from '@/store/openers';
import { resetPortfolioTimer } from '@/store/slices/portfolio';
import { useAppDispatch, useAppSelector } from '@/store/store';
import type { Account2 } from '@/wallet/accounts/records';
import { Curtain } from '../security/Curtain';
import { FamilyChooser } from '../shared/FamilyChooser';
import { KeyboardContainer } from '../shared/KeyboardContainer';
import { addAccounts } from './addAccounts';
import { AccountForm, ToggleLabel } from './forms';
import type { AddAccountType } from './types';
import { useAccountDraft } from './useAccountDraft';

/**
 * Holds the draft that the fields, the family chooser, the watch toggle and the footer button all
 * share. Pressing the button asks for the PIN and hands it to `add`, which creates the accounts
 * and then leads to the balance of the last one.
 */
export default function CreateAccount({ type, goBack }: ScreenProps & { type: AddAccountType }) {
  const dispatch = useAppDispatch();
  // Lives in the store rather than in the draft: the plus and minus buttons of the form change it
  // there, and `add` reads it here.
  const count = useAppSelector((state) => state.addAccount.accountNumber);
  const draft = useAccountDraft(type);
  // True from the moment `add` gets the PIN until `addAccounts` has finished. Meanwhile the button
  // shows that it is loading, and `leave` does nothing.
  const [creatingAccount, setCreatingAccount] = useState(false);

  // Used by both the header's back button and the back key, so that neither can close the screen
  // while accounts are being added.
  const leave = () => {
    if (!creatingAccount) void goBack();
  };
  useBackKey(leave);

  async function add(pin: string) {
    setCreatingAccount(true);
    const { family, name, address, source, showOnHome } = draft;
    // `source` holds a private key only for an import. For a watched account it holds the typed
    // address, which must not be passed on as a key.
    const privateKey = type === 'import' ? source : undefined;
    const added = await addAccounts(pin, { type, family, count, name, address, privateKey, showOnHome });
    // Removes the private key from the form as soon as it was used, so that nobody can read it there later.
    if (privateKey) draft.setSource('');
    setCreatingAccount(false);
    const last = added.at(-1);
    // With a count of 3 and one failure, `added` has two entries: the alert says that some failed,
    // and the second account is still shown. If none was added, `last` is undefined and the user
    // stays on the form.
    if (added.length < count) {
      const message = t(last ? 'addAccount.someFailed' : 'addAccount.failed');
      showAlert({ title: t(`addAccount.${type}.title`), message });
    }
    if (last) await show(last);
  }

  // Waits for the balance to open before it dismisses the modals.
  async function show({ family, address }: Account2) {
    dispatch(resetPortfolioTimer());
    await openBalance({ id: String(family), address });
    await dismissAllModals();
  }

  // For a created or restored account the button only needs a draft without an error. For an
  // imported or watched one, the current key or address must also have passed its check.
  return (
    <Container>
      <NavigationHeader title={t(`addAccount.${type}.title`)} titleSize="medium" onBack={leave} />
      <KeyboardContainer
        ios={{ contentContainerStyle: styles.content }}
        footer={
          <GradientButton
            text={t(`addAccount.${type}.buttonText`)}
            loading={creatingAccount}
            disabled={!draft.isReady}
            onPress={() => askPin(add)}
            testID="add-account-button"
          />
        }
      >
        <View style={styles.texts}>
          <Text light size="average">
            {t(`addAccount.${type}.subTitle`)}
          </Text>
          {type === 'watch' && (
            <Text light size="xsmall" lineHeight={18}>
              {t('addAccount.watch.information')}
            </Text>
          )}
        </View>
        <FamilyChooser family={draft.family} onSelect={draft.chooseFamily} />
        <View style={styles.form}>
          <AccountForm draft={draft} />
          {type === 'watch' && <ToggleLabel draft={draft} />}
        </View>
      </KeyboardContainer>
      {type === 'import' && <Curtain />}
    </Container>
  );
}

const styles = StyleSheet.create({
  content: { gap: 16, paddingTop: 8, paddingBottom: 16 },
  texts: { gap: 16, paddingHorizontal: 16 },
  form: { gap: 16, paddingHorizontal: 16 },
});
