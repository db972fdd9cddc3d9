/** Screen on which the user chooses the account that pays. */
import type { ScreenProps } from '@/navigation/open';
import { AccountPicker } from './AccountPicker';
import type { SelectAccountsOptions } from './selectAccountsOptions';
import { useFamilyLoader } from './useFamilyLoader';

/**
 * Account picker that passes the chosen account to `onSubmit`. The account that is selected in the rest of the app
 * stays the same.
 */
export default function SelectAccountsPay({ onSubmit, onCancel, ...props }: SelectAccountsOptions & ScreenProps) {
  const load = useFamilyLoader();

  async function selectAddress(address: string) {
    await props.goBack();
    onSubmit?.(address);
    return true;
  }
  async function goBack() {
    await props.goBack();
    onCancel?.();
  }

  return (
    <AccountPicker
      {...props}
      goBack={goBack}
      isLoading={false}
      selectFamily={(family, assetId) => load(family, assetId)}
      selectAddress={selectAddress}
    />
  );
}
