/**
 * Input for an address on one chain. Keeps the chosen address as `contact` in the address book's state, and clears
 * `contact` when the component unmounts.
 */
import type { CoinId } from '@wallet-sdk/coins';
import { type ComponentProps, useEffect, useEffectEvent } from 'react';
import { t } from '@/i18n/translator';
import { readClipboard } from '@/platform/clipboard';
import { showToast } from '@/platform/toast';
import { useConstant } from '@/platform/useConstant';
import { loadAllContacts, noContact, setContact } from '@/store/slices/addressbook';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { latest } from '@/utils/latest';
import { walletSdk } from '@/wallet/sdk';
import { RecipientInput } from './RecipientInput';
import { readAddress } from './readAddress';

interface Props {
  family: CoinId;
  label?: string;
  placeHolder?: string;
  /** The user's own accounts, which can be chosen. */
  quoteAccounts: ComponentProps<typeof RecipientInput>['accounts'];
  /** If true, the current account can be chosen, and is selected at the start. */
  allowCurrentAddress?: boolean;
  /** If true, addresses of smart contracts are refused. */
  blockContractAddress?: boolean;
}

export function AddressInputWithOptions({
  family,
  label,
  placeHolder,
  quoteAccounts,
  allowCurrentAddress = false,
  blockContractAddress = false,
}: Props) {
  const dispatch = useAppDispatch();
  const currentAddress = useAppSelector((state) => state.assetControl.currentAddress);
  const { contact, contacts } = useAppSelector((state) => state.addressbook);
  const beginChoice = useConstant(latest);
  const { address } = contact;
  const known = [...quoteAccounts, ...contacts].find((one) => one.address === address);

  function choose(chosen: string) {
    beginChoice();
    const { name = null, alias = null } = [...quoteAccounts, ...contacts].find((one) => one.address === chosen) ?? {};
    dispatch(setContact({ address: chosen, name, alias }));
  }
  const chooseFirst = useEffectEvent(() => {
    const current = quoteAccounts.find((account) => account.address === currentAddress);
    if (allowCurrentAddress && current) choose(current.address);
  });
  useEffect(() => {
    dispatch(loadAllContacts(family));
    chooseFirst();
    return () => {
      beginChoice();
      dispatch(setContact(noContact));
    };
  }, [dispatch, family]);

  /** Resolves with the reason why an address can't be chosen, or with false if the address can be chosen. */
  const refusalOf = (chosen: string) =>
    walletSdk.isContract(family, chosen).then(
      (isContract) => isContract && t('swap.alert.contractDepoistAddress'),
      () => t('swap.alert.validateAddress'),
    );

  async function chooseChecked(chosen: string) {
    const isLatest = beginChoice();
    const refusal = blockContractAddress && (await refusalOf(chosen));
    if (!isLatest()) return;
    if (refusal) showToast(refusal, { position: 'top' });
    else choose(chosen);
  }

  /**
   * Selects the address in a typed, pasted or scanned text. Resolves with false if the text isn't an address. Resolves
   * with true if the user has made another choice in the meantime, so that no outdated error appears.
   */
  async function take(reading: Promise<string>): Promise<boolean> {
    const isLatest = beginChoice();
    const read = await readAddress(reading, family);
    if (!isLatest()) return true;
    if (read) await chooseChecked(read);
    return read !== '';
  }
  return (
    <RecipientInput
      family={family}
      label={label}
      placeholder={placeHolder}
      value={address ? (known ?? { address, name: t('recipient.unknown') }) : null}
      accounts={quoteAccounts}
      contacts={contacts}
      allowCurrentAddress={allowCurrentAddress}
      onType={(text) => take(Promise.resolve(text))}
      onChoose={chooseChecked}
      onPaste={() => take(readClipboard())}
      onScan={(code) => take(Promise.resolve(code))}
      onClear={() => dispatch(setContact(noContact))}
      testID="search-address-input"
    />
  );
}
