/**
 * The TRON nodes that the wallet uses, as host and port. The defaults are used until others are stored on the device.
 */
import { logError } from '@/config/logging';
import { setting } from '@/config/settings';
import { getItem, setItem } from '@/platform/keyValueStore';

export interface TronNodes {
  nodeIp: string;
  nodeSolidityIp: string;
  isTestnet: boolean;
}

const KEYS = { main: 'NODE_IP', solidity: 'NODE_SOLIDITY_IP', network: 'NODE_TYPE' } as const;
type NodeKind = 'main' | 'solidity';

const at = (address: string, port: number) => `${new URL(address).hostname}:${port}`;
const MAIN = { main: at(setting('MAIN_API_URL'), 50051), solidity: at(setting('MAIN_API_URL'), 50052) };
const TEST = { main: at(setting('API_URL'), 50051), solidity: at(setting('API_URL'), 50051) };
const DEFAULTS: TronNodes = { nodeIp: MAIN.main, nodeSolidityIp: MAIN.solidity, isTestnet: false };

async function orElse<Answer>(fallback: Answer, event: string, run: () => Promise<Answer>): Promise<Answer> {
  try {
    return await run();
  } catch (error) {
    logError(event, error);
    return fallback;
  }
}

const store = (event: string, entries: Partial<Record<keyof typeof KEYS, string>>) =>
  orElse(undefined, event, async () => {
    const names = Object.keys(entries) as (keyof typeof KEYS)[];
    await Promise.all(
      names.map(async (name) => {
        const value = entries[name];
        if (value !== undefined) await setItem(KEYS[name], value);
      }),
    );
  });

/** None of these functions throws. Errors are logged. */
export const NodeSettings = {
  /** Resolves with null unless both nodes are stored. */
  getStorageNodes: () =>
    orElse<TronNodes | null>(DEFAULTS, 'cv_nodeip_getstorage_error', async () => {
      const [nodeIp, nodeSolidityIp, network] = await Promise.all(Object.values(KEYS).map(getItem));
      return nodeIp && nodeSolidityIp ? { nodeIp, nodeSolidityIp, isTestnet: network === 'test' } : null;
    }),

  getAllNodesIp: async () => (await NodeSettings.getStorageNodes()) ?? DEFAULTS,

  async initNodes() {
    if (!(await NodeSettings.getStorageNodes())) await store('cv_nodeip_init_error', { ...MAIN, network: 'main' });
  },

  setNodeIp: (kind: NodeKind, address: string) => store('cv_nodeip_setnodeip_error', { [kind]: address }),

  setAllNodesIp: (main: string, solidity: string) => store('cv_nodeip_setall_error', { main, solidity }),

  /** Stores the nodes of the test network. The stored network type stays the same, so `isTestnet` doesn't change. */
  setToTestnet: () => store('cv_nodeip_settestnet_error', TEST),

  resetNodesIp: (kind: NodeKind) => store('cv_nodeip_reset_error', { [kind]: MAIN[kind] }),

  switchTestnet: (toTestnet: boolean) =>
    store('cv_nodeip_switch_error', toTestnet ? { ...TEST, network: 'test' } : { ...MAIN, network: 'main' }),
};
