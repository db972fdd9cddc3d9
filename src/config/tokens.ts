/** Tokens and contracts of the company behind the wallet, and the assets that every wallet has in its lists. */
import { CHAINS, COIN, type CoinId, type Ticker } from '@wallet-sdk/coins';
import { COIN_PROFILES, type CoinProfile, type TokenFlag } from './coins';
import { fileOnHost, PELORA_AWS } from './links';

export const ZEL_TOKEN_ADDRESS = 'TBkuEXDawx2KhWvUK75rfkiJJF3wT7i4sv';
export const ZEL_ADDRESS = ZEL_TOKEN_ADDRESS;
/** Staking contract of ZEL. */
export const ZEL_BANKING_ADDRESS = 'TCpxm6SYeQ8ZPWbWFEKMPyHWFaEUoCqYmG';
export const ZFI_TOKEN_ADDRESS = 'TFtVLz12ZSNvuiRknaZrr2ct5zxHor1Z7S';
/** TRC10 ids of the wallet maker's Bitcoin and Ethereum stablecoins. */
export const ZBTC_ADDRESS = '1003406';
export const ZETH_ADDRESS = '1003413';
export const AVA_ADDRESS = 'AVA-645';
/** RUX and CVLT are the tokens of Corvane, the maker's earlier product. */
export const RUX_ADDRESS = 'THDwj36k6fSQg7UyQHGeALfx3nVkf1286o';
export const CVLT_TOKEN_ID = '1001580';
export const BTT_TOKEN_ID = '1002000';
export const TETHER_TOKEN_ADDRESS = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
export const USDT_TOKENS_ID = [
  { family: '1', id: TETHER_TOKEN_ADDRESS, precision: 6 },
  { family: '3', id: '0xdAC17F958D2ee523a2206206994597C13D831ec7', precision: 6 },
] as const;

export const ADDRESS_BOOK_CONTRACT = 'TS8SqXGtr71G8GiciTiUE2Ppg5w6GtvUXR';
/** The wallet maker's super representative on TRON, which gets the user's votes by default. */
export const ZEL_SR_ADDRESS = 'TV5kjP2vjeQ1QYSe4JuHdoHxjo7knVFeg9';
/** The super representative on TRON of Corvane, the maker's earlier product. */
export const SYSTEM_ADDRESS = 'TJAMxc55Vge2D5aveLPjrZ66K3ct91PU9x';
/** The address that pays rewards. Lists show the alias `ALIAS_ADDRESS_REWARDS` instead of the address. */
export const REWARDS_ADDRESS = 'TBEq2cY2xs16aU5SzqbRbeSQZ5wDyATn8w';
export const ALIAS_ADDRESS_REWARDS = '@Pelora_Rewards';
/** Contract on TRON that exchanges RUX for ZEL. */
export const SWAP_SMART_CONTRACT = 'TQGZ5vWUvVZFyMsXqXT7eiUiT1hF5sQyWf';
export const SWAP_FEE_TOKEN = { id: ZEL_ADDRESS, family: COIN.TRX, abbr: 'ZEL', precision: 6 } as const;
export const SWAP_TRC10 = [
  { id: '1000001', name: 'SEED', precision: 0, balance: 0, isTRC20: false, family: COIN.TRX },
  { id: '1002413', name: 'BeatzCoin', precision: 6, balance: 0, isTRC20: false, family: COIN.TRX },
] as const;

export interface WalletToken extends Partial<Record<TokenFlag, boolean>> {
  id: string;
  name: string;
  abbr: string;
  precision: number;
  family: CoinId;
  icon: string;
  balance: number;
  canStake: boolean;
  canFreeze: boolean;
  canVotes: boolean;
  hasTokens: boolean;
}

type TokenRow = [id: string, name: string, abbr: string, precision: number, family: CoinId, icon: string];

const token = ([id, name, abbr, precision, family, icon]: TokenRow, flags: Partial<WalletToken> = {}): WalletToken => ({
  id,
  name,
  abbr,
  precision,
  family,
  icon: fileOnHost(PELORA_AWS, `/${icon}.png`),
  balance: 0,
  canStake: false,
  canFreeze: false,
  canVotes: false,
  hasTokens: false,
  ...flags,
});

function coin([ticker, { name, abbr = ticker, tokenFlag, flags }]: [string, CoinProfile]) {
  const { id, decimals } = CHAINS[ticker as Ticker];
  const hasTokens = tokenFlag !== undefined;
  return token([String(id), name, abbr, decimals, id, `${ticker}/${id}`], { ...flags, hasTokens });
}

const tronToken = (id: string, name: string, abbr: string) =>
  [id, name, abbr, 6, COIN.TRX, `TRX/${id.toLowerCase()}`] satisfies TokenRow;

/** Assets that every wallet has in its lists, in the order in which balance lists show them. */
export const WALLET_TOKENS: readonly WalletToken[] = [
  ...Object.entries(COIN_PROFILES).map(coin),
  token(tronToken(RUX_ADDRESS, 'Corvane', 'RUX'), { isTRC20: true }),
  token(tronToken(ZEL_ADDRESS, 'Pelora', 'ZEL'), { isTRC20: true, canStake: true }),
  token(tronToken(ZFI_TOKEN_ADDRESS, 'Pelora Finance Token', 'ZFI'), { isTRC20: true }),
  token(tronToken(ZBTC_ADDRESS, 'Pelora Bitcoin Stablecoin', 'ZBTC'), { isTRC20: false }),
  token(tronToken(ZETH_ADDRESS, 'Pelora Ethereum Stablecoin', 'ZETH'), { isTRC20: false }),
  token([AVA_ADDRESS, 'Travala', 'AVA', 8, COIN.BNB, 'BNB/ava-645'], { isBEP2: true }),
];
export const WALLET_TOKENS_IDS = WALLET_TOKENS.map(({ id }) => id);
