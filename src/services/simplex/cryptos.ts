/** The assets that can be bought by card. */
import type { CoinId } from '@wallet-sdk/coins';
import { getAssetOptions, getBadgeLabel, type TokenFlags } from '@/utils/assets';
import { familyIconOf, TokenIcons } from '@/utils/tokenIcons';
import type { TextBlock } from '../cms/documents';

/** An asset as the CMS describes it. The CMS has a separate list of assets for each currency in which users can pay. */
interface BuyableEntry extends TokenFlags {
  id: string;
  name: string;
  abbr?: string;
  family: CoinId;
  precision: number;
}

function toBuyable({ id, name, abbr = '', precision, isTRC20, isERC20, isBEP20, isBEP2, ...entry }: BuyableEntry) {
  const family = Number(entry.family) as CoinId;
  const flags = { isTRC20, isERC20, isBEP20, isBEP2 };
  return {
    id,
    name,
    abbr,
    family,
    type: family,
    precision,
    fixed: false,
    hide: true,
    hidePortfolio: true,
    familyIcon: familyIconOf(family, id),
    ...flags,
    icon: TokenIcons.getTokenIcon({ family, id }),
    badgeLabel: getBadgeLabel(family, id, getAssetOptions({ family, ...flags })),
  };
}

export type BuyCryptoAsset = ReturnType<typeof toBuyable>;

/**
 * Reads the list of assets. Each block contains an entry as JSON. If two entries have the same id, the first one
 * counts.
 */
export function parseSimplexCryptoList(blocks: readonly TextBlock[]): BuyCryptoAsset[] {
  const assets = blocks.map(({ text }) => toBuyable(JSON.parse(text)));
  return assets.filter(({ id }, place) => assets.findIndex((asset) => asset.id === id) === place);
}
