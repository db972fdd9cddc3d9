/** Lets the user choose an address of a chain. The choice is the address book's `contact` for as long as this is there. */
import type { CoinId } from '@wallet-sdk/coins';
import { type ComponentProps, useEffect, useState } from 'react';
import { t } from '@/i18n/translator';
import { readClipboard } from '@/platform/clipboard';
import { showToast } from '@/platform/toast';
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
  /** The user's own, to choose from. */
  quoteAccounts: ComponentProps<typeof RecipientInput>['accounts'];
  /** The current account can be picked, and is the choice to begin with. */
  allowCurrentAddress?: boolean;
  /** Contracts can't be chosen. */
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
  const [beginChoice] = useState(latest);
  useEffect(() => {
    dispatch(loadAllContacts(family));
    const current = quoteAccounts.find((account) => account.address === currentAddress);
    if (allowCurrentAddress && current) choose(current.address);
    return () => {
      beginChoice();
      dispatch(setContact(noContact));
    };
  }, [family]);

  const { address } = contact;
  const known = [...quoteAccounts, ...contacts].find((one) => one.address === address);

  function choose(chosen: string) {
    beginChoice();
    const { name = null, alias = null } = [...quoteAccounts, ...contacts].find((one) => one.address === chosen) ?? {};
    dispatch(setContact({ address: chosen, name, alias }));
  }

  /** Why an address can't be chosen. */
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

  /** Answers whether it was an address, or is of no interest any more. */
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
