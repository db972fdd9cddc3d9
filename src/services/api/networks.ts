/** Builds the part of a portfolio request that contains the networks, addresses and assets. */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { addBCHPrefix } from '@/utils/texts';
import { openAccountsStore } from '@/wallet/accountsStore';

export interface PortfolioNetwork {
  /** The id of the network's own coin. */
  id: CoinId;
  addresses: string[];
  /** Asset ids. */
  asset: string[];
}

/** Returns an entry for each network, sorted by id. Leaves out networks without an account on the home screen. */
export function buildNetworkObject(assets: readonly { id: string; family: CoinId }[]): PortfolioNetwork[] {
  const store = openAccountsStore();
  const families = [...new Set(assets.map(({ family }) => family))].sort((one, other) => one - other);
  return families.flatMap((id) => {
    const addresses = store
      .filterByFamily(id, true)
      .records.map(({ address }) => (id === COIN.BCH ? addBCHPrefix(address) : address));
    const asset = assets.filter(({ family }) => family === id).map((one) => one.id);
    return addresses.length > 0 ? [{ id, addresses, asset }] : [];
  });
}
