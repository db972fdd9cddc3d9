/**
 * Sites whose further requests for one contract are signed without the card, each until a moment that the user chose.
 * The PIN that this takes is kept elsewhere, and never on the device.
 */
import { keyValueStorage as browserStorage } from '@/wallet/keyValueStorage';
import { AUTOSIGN_LIST } from '../base/constants';

/** @public */
export { browserStorage };

interface Permission {
  /** Of the contract or the recipient; null for messages. */
  address: string | null;
  /** Milliseconds. */
  expireAt: number;
}

/** By the host names of pages. */
type Permissions = Record<string, Permission[]>;

function createAutoSignList() {
  /** Nothing until the stored list is read. */
  let permissions: Permissions | undefined;
  let loading: Promise<void> | undefined;

  const of = (host: string) => (permissions && Object.hasOwn(permissions, host) && permissions[host]) || [];

  function assign(host: string, list: Permission[]) {
    permissions = { ...permissions, [host]: list };
    // What isn't written now goes with the next change.
    browserStorage.setJSON(AUTOSIGN_LIST, permissions).catch(() => {});
  }

  const list = {
    /** Reads the stored list, once. Before that nothing is permitted, and nothing can be. */
    load: () => {
      loading ??= browserStorage.json<Permissions>(AUTOSIGN_LIST, {}).then((stored) => {
        permissions = typeof stored === 'object' && stored && !Array.isArray(stored) ? stored : {};
      });
      return loading;
    },

    async add(host: string, address: string | null, expireAt: number) {
      if (!permissions) return;
      const known = of(host);
      const permission = { address, expireAt };
      const isKnown = known.some((one) => one.address === address);
      assign(host, isKnown ? known.map((one) => (one.address === address ? permission : one)) : [...known, permission]);
    },

    remove(host: string, address: string | null) {
      const known = of(host);
      if (known.length)
        assign(
          host,
          known.filter((one) => one.address !== address),
        );
    },

    /** One that has ended is forgotten. */
    isValid(host: string, address: string | null): boolean {
      try {
        const permission = of(host).find((one) => one.address === address);
        if (permission?.expireAt && Date.now() <= permission.expireAt) return true;
        list.remove(host, address);
      } catch {
        // Whatever else was stored permits nothing.
      }
      return false;
    },
  };
  return list;
}

export const autoSignList = createAutoSignList();
