/** State of the unfreeze screen: what an account has frozen for itself and for others, and which entry is selected. */
import { type CoinId, OPERATION, RESOURCE } from '@wallet-sdk/coins';
import { observedValue } from '@/platform/observedValue';
import { ApiClient, type DelegatedFreeze } from '@/services/api/ApiClient';
import type { FreezeState } from '@/store/slices/freeze';
import { store } from '@/store/store';
import { type FreezePayload, timeOfNow } from '../shared/tronOperation';
import {
  ownFreeze,
  parseUnfreezeListItem,
  type ResourceName,
  type UnfreezeRow,
  unfreezeBlockedDays,
} from './resourceChoice';

export interface UnfreezeList {
  address: string;
  /** TRX that the account has frozen for other addresses. */
  delegated: readonly DelegatedFreeze[];
  stage: 'loading' | 'loaded' | 'failed';
  resource: ResourceName;
  selectedId: string | null;
}

interface Options {
  family: CoinId;
  address: string;
  /** Opens the screen on which the user confirms the operation. */
  onConfirm: (payload: FreezePayload) => void;
}

/** Returns the rows of the list. What the account has frozen for itself comes last. */
export function unfreezeRows(
  { address, delegated, stage, resource }: UnfreezeList,
  own: FreezeState['freeze'],
): UnfreezeRow[] {
  if (stage === 'loading') return [];
  const records = [...delegated, ownFreeze(address, own)];
  return records.flatMap((record, index) => parseUnfreezeListItem(record, resource, String(index)));
}

/** Returns the selected row if its TRX can be unfrozen now. */
export const rowToUnfreeze = (list: UnfreezeList, own: FreezeState['freeze']) =>
  unfreezeRows(list, own).find((row) => row.id === list.selectedId && unfreezeBlockedDays(row.expires) === null);

export function createUnfreeze({ family, address, onConfirm }: Options) {
  const list = observedValue<UnfreezeList>({
    address,
    delegated: [],
    stage: 'loading',
    resource: 'BANDWIDTH',
    selectedId: null,
  });
  const change = (changes: Partial<UnfreezeList>) => list.set({ ...list.get(), ...changes });

  return {
    get: list.get,
    subscribe: list.subscribe,

    async load() {
      change({ stage: 'loading', selectedId: null });
      try {
        change({ delegated: (await ApiClient.listFreezedTransactions(address)).delegatedTo, stage: 'loaded' });
      } catch {
        change({ stage: 'failed' });
      }
    },

    chooseResource: (resource: ResourceName) => change({ resource, selectedId: null }),
    /** Selects an entry. If that entry is already selected, deselects it. */
    choose: (id: string) => change({ selectedId: id === list.get().selectedId ? null : id }),

    next() {
      const { resource } = list.get();
      const row = rowToUnfreeze(list.get(), store.getState().freeze.freeze);
      if (!row) return;
      onConfirm({
        family,
        address,
        amount: row.value,
        type: OPERATION.UNFREEZE,
        resource: RESOURCE[resource],
        time: timeOfNow(),
        delegateTo: row.to === address ? null : row.to,
      });
    },
  };
}
