/** State of the form for a new account: the user's entries, and what is wrong with them. */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { useEffect, useState } from 'react';
import { t } from '@/i18n/translator';
import { addressByPK, cleanStore, validateAddress } from '@/store/slices/addAccount';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { AccountHelpers } from '@/wallet/accountHelpers';
import { openAccountsStore } from '@/wallet/accountsStore';
import { useCheck } from '../shared/useCheck';
import type { AddAccountType } from './types';

const LONGEST_NAME = 32;

/**
 * Returns the error message for a name, or an empty string if the name is valid. An empty name is valid, too: the
 * wallet then chooses a name.
 */
function nameError(name: string, family: CoinId) {
  if (!name) return '';
  if (name.length > LONGEST_NAME || !AccountHelpers.isNameValid(name)) return t('addAccount.invalidName');
  return AccountHelpers.isAliasUniqueByFamily(name.trim(), family) ? '' : t('addAccount.uniqueAliasError');
}

export function useAccountDraft(type: AddAccountType) {
  const dispatch = useAppDispatch();
  const currentFamily = useAppSelector((state) => state.assetControl.family);
  const [family, setFamily] = useState(currentFamily || COIN.TRX);
  const [name, setName] = useState('');
  /** Input of the user: the private key of an imported account, or the address of a watched one. */
  const [source, setSource] = useState('');
  const [showOnHome, setShowOnHome] = useState(type !== 'watch');

  async function readSource(text: string) {
    const typed = type === 'import' ? await addressByPK(text, family) : text;
    const address = AccountHelpers.formatAddress(typed.trim(), family);
    if (type === 'import' && !address) return { address, error: t('addAccount.import.invalidPrivateKey') };
    if (!(await dispatch(validateAddress(family, address)))) {
      return { address, error: t('addAccount.watch.invalidAddress') };
    }
    const isNew = openAccountsStore().isAddressUnique(address, family);
    return { address, error: isNew ? '' : t('addAccount.watch.notUniqueAddress') };
  }
  const check = useCheck(source, readSource);
  const isChecked = check !== undefined && check.text === source;
  const needsSource = type === 'import' || type === 'watch';

  const reset = () => {
    setName('');
    setSource('');
    dispatch(cleanStore());
  };
  useEffect(() => () => void dispatch(cleanStore()), [dispatch]);

  // After an edit, the error of the previous text stays visible until the new text is checked.
  const error = check?.result.error || nameError(name, family);
  return {
    type,
    family,
    name,
    source,
    showOnHome,
    error,
    setName,
    setSource,
    setShowOnHome,
    reset,
    address: isChecked ? check.result.address : '',
    isReady: error === '' && (isChecked || !needsSource),
    chooseFamily(chosen: CoinId) {
      reset();
      setFamily(chosen);
      setShowOnHome(type !== 'watch');
    },
  };
}

export type AccountDraft = ReturnType<typeof useAccountDraft>;
