/**
 * Permissions to sign further requests of a site automatically, without showing the sign card. Each permission is for
 * one contract and ends at a time that the user chose. The PIN that signing needs isn't stored here: `signFlow` keeps
 * it in memory.
 */
import { keyValueStorage as browserStorage } from '@/wallet/keyValueStorage';
import { AUTOSIGN_LIST } from '../base/constants';

/** @public */
export { browserStorage };

interface Permission {
  /** Address of the contract or the recipient. Null for messages. */
  address: string | null;
  /** Timestamp in milliseconds. */
  expireAt: number;
}

/** The permissions of each site, by its host name. */
type Permissions = Record<string, Permission[]>;

function createAutoSignList() {
  /** Undefined until the stored list has been read. */
  let permissions: Permissions | undefined;
  let loading: Promise<void> | undefined;

  const of = (host: string) => (permissions && Object.hasOwn(permissions, host) && permissions[host]) || [];

  function assign(host: string, list: Permission[]) {
    permissions = { ...permissions, [host]: list };
    // If storing fails, the whole list is stored again with the next change.
    browserStorage.setJSON(AUTOSIGN_LIST, permissions).catch(() => {});
  }

  const list = {
    /**
     * Reads the stored list at the first call. Before the list has been read, no site has a permission and none can be
     * added.
     */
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

    /** Whether a site has a permission that hasn't expired. Deletes an expired permission. */
    isValid(host: string, address: string | null): boolean {
      try {
        const permission = of(host).find((one) => one.address === address);
        if (permission?.expireAt && Date.now() <= permission.expireAt) return true;
        list.remove(host, address);
      } catch {
        // Stored data of an unexpected form gives no permission.
      }
      return false;
    },
  };
  return list;
}

export const autoSignList = createAutoSignList();
