/**
 * Content of a dialog in which the user picks a recipient from their own accounts and contacts on one chain. The parent
 * component opens and closes the dialog.
 */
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
