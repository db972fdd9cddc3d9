/** Picks a recipient among the user's accounts of a chain and the contacts. Its host shows it, and closes it. */
import { NavigationHeader } from '@ui/header';
import { SafeAreaView } from '@ui/kit';
import type { ComponentProps } from 'react';
import { t } from '@/i18n/translator';
import { AddressBookTabs } from './AddressBookTabs';

interface Props extends Omit<ComponentProps<typeof AddressBookTabs>, 'hideBalance' | 'showAddContactButton'> {
  onClose: () => void;
}

export function SelectAccountModal({ onClose, ...tabs }: Props) {
  return (
    <SafeAreaView>
      <NavigationHeader title={t('selectAccount.title')} onBack={onClose} />
      <AddressBookTabs {...tabs} hideBalance />
    </SafeAreaView>
  );
}
