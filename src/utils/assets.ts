/** Ids, names, flags and fee units of coins and tokens, and the part of a balance that can't be spent. */

import { CHAINS, COIN, type CoinId, isEvm, TICKERS, type Ticker } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { profileOf, type TokenFlag } from '@/config/coins';
import { ONE_TRX } from '@/config/constants';
import { logError } from '@/config/logging';
import { SWAP_TRC10, USDT_TOKENS_ID, WALLET_TOKENS } from '@/config/tokens';
import { validateId } from './texts';
import { TRON_TOKEN_LIST } from './tronTokens';

export type TokenFlags = Partial<Record<TokenFlag, boolean | null>>;

/** Bandwidth or energy of an address on TRON. The fields contain numbers as text. */
export interface FreezeResource {
  /** Time from which the TRX frozen for the address itself can be unfrozen, in milliseconds. */
  expires: string;
  /** Units of bandwidth or energy available now. */
  amount: string;
  /** TRX that the address has frozen for itself, and TRX frozen for other addresses. */
  frozen: string;
  delegated: string;
}

export interface FreezeInfo {
  address: string;
  bandwidth: FreezeResource;
  energy: FreezeResource;
}

export interface FeeEstimate {
  low: number;
  standard: number;
  high: number;
  renderPrecision: number;
}

/** The fields of a balance that the functions below need. */
export interface HeldBalance {
  id?: string;
  /** Bandwidth and energy, which only TRON has. Balances on other chains have "0" here. */
  freeze?: { bandwidth?: Partial<FreezeResource>; energy?: Partial<FreezeResource> } | '0' | null;
  unconfirmedBalance?: string | number | null;
  reservedBalance?: string | number | null;
}

const isTicker = (text: string): text is Ticker => Object.hasOwn(COIN, text);

/** Returns a coin's numeric id, its `family`. Some back ends give the ticker instead. */
export const normalizeFamily = (family: number | string): number =>
  typeof family === 'string' && isTicker(family) ? COIN[family] : Number(family);

export function normalizeAssetId(family: number | string, id: string): string {
  if (isTicker(id)) return String(COIN[id]);
  return isEvm(normalizeFamily(family)) ? id.toLowerCase() : id;
}

const LISTED_ASSETS = [...WALLET_TOKENS, ...USDT_TOKENS_ID, ...SWAP_TRC10];

/**
 * Returns the decimals of an asset that is in the wallet's own lists. Callers use this value instead of the one that a
 * server returns, because wrong decimals would change the amount of a payment.
 */
export const listedDecimals = (family: CoinId, id: string): number | undefined =>
  LISTED_ASSETS.find(
    (token) => Number(token.family) === family && normalizeAssetId(family, token.id) === normalizeAssetId(family, id),
  )?.precision;

/** Returns whether an id belongs to a chain's own coin, not to a token. */
export const isMainToken = (id: string | number) => TICKERS.some((ticker) => String(COIN[ticker]) === String(id));

/** Whether an asset's icon gets a small icon of its chain. Only tokens need one. */
export const showFamilyIcon = (family: number | string, assetId: string | number) => String(family) !== String(assetId);

/**
 * Returns the asset's flag for its chain's token standard, such as `isTRC20`. Returns null on a chain without tokens.
 */
export function getAssetOptions(asset: TokenFlags & { family: CoinId }): boolean | null | undefined {
  const flag = profileOf(asset.family)?.tokenFlag;
  return flag ? asset[flag] : null;
}

/**
 * Returns the name of the asset's token standard, or null if it has none. `flag` is the result of `getAssetOptions`.
 */
export function getBadgeLabel(family: CoinId, id: string, flag?: boolean | null): string | null {
  switch (profileOf(family)?.tokenFlag) {
    case 'isTRC20':
      if (flag) return 'TRC20';
      return id === String(family) ? null : 'TRC10';
    case 'isERC20':
      return flag ? 'ERC20' : null;
    case 'isBEP20':
      return 'BEP20';
    case 'isBEP2':
      return 'BEP2';
    default:
      return null;
  }
}

export const isUSDT = (id: string) => USDT_TOKENS_ID.some((token) => validateId(token.id, id));

export const formatID = (id: string, abbr: string | null | undefined, name: string, family: number | string) =>
  abbr || (String(id) === String(family) ? name : `#${id}`);

export const getTokenNameFromJSON = (id: string) => TRON_TOKEN_LIST.find((token) => token.id === id)?.symbol ?? null;

/** @public */
export function getCustomName(name: string, id: string) {
  if (id === '1000451') return 'LoveHearts ♥';
  return name.length > 15 ? `${name.slice(0, 15)}...` : name;
}

/** @public */
export const parseToObject = <Item>(list: readonly Item[]): Record<number, Item> => ({ ...list });

const sum = (...amounts: (string | number | null | undefined)[]) =>
  BigNumber.sum(...amounts.map((amount) => amount || 0)).toFixed();

const resourcesOf = ({ freeze }: HeldBalance) => (freeze && freeze !== '0' ? freeze : {});

/** Returns the part of a balance that can't be spent now. */
export function parseFrozenByCoin(balance: HeldBalance, family: CoinId | undefined): string {
  switch (family) {
    case COIN.TRX: {
      if (!validateId(balance.id, COIN.TRX)) return '0';
      const { bandwidth, energy } = resourcesOf(balance);
      return sum(bandwidth?.frozen, energy?.frozen, energy?.delegated, bandwidth?.delegated);
    }
    case COIN.BNB:
      return '0';
    case COIN.XRP:
      return sum(balance.reservedBalance);
    default:
      return sum(balance.unconfirmedBalance);
  }
}

const availableResource = (resource: 'bandwidth' | 'energy') => (balance: HeldBalance, family: CoinId) =>
  (family === COIN.TRX && resourcesOf(balance)[resource]?.amount) || '0';

/** @public */
export const parseBandWidthByFamily = availableResource('bandwidth');
/** @public */
export const parseEnergyByFamily = availableResource('energy');

export const getFeeUnity = (family: CoinId) => profileOf(family)?.feeUnit ?? '';

/**
 * Converts a stored fee estimate to the unit in which fees are shown. Only estimates for BNB and XRP change: they are
 * stored in base units and shown in coins.
 */
export function convertCurrentNetworkFee(
  ticker: string,
  estimate?: { low?: number | null; standard?: number | null; high?: number | null } | null,
): FeeEstimate {
  const isInCoins = ticker === 'BNB' || ticker === 'XRP';
  const renderPrecision = isInCoins ? CHAINS[ticker].decimals : 0;
  const convert = (value?: number | null) => new BigNumber(value ?? 0).shiftedBy(-renderPrecision).toNumber();
  return {
    low: convert(estimate?.low),
    standard: convert(estimate?.standard),
    high: convert(estimate?.high),
    renderPrecision,
  };
}

interface FrozenEntry {
  type?: string;
  amount?: string | number;
  freezeExpire?: string | number;
  delegateTo?: string;
}

/** A TRON account in the format of the indexer. */
export interface TronAccountRecord {
  address?: string;
  details?: {
    frozenList?: FrozenEntry[];
    bandwidthTotal?: string | number;
    bandwidthUsed?: string | number;
    energyTotal?: string | number;
    energyUsed?: string | number;
  };
}

const toTRX = (sun: string | number | undefined) => new BigNumber(sun ?? 0).div(ONE_TRX).toFixed();

function readResource(list: FrozenEntry[], type: string, total?: string | number, used?: string | number) {
  const entries = list.filter((entry) => entry.type === type);
  const own = entries.find((entry) => !entry.delegateTo);
  return {
    expires: String(own?.freezeExpire ?? '0'),
    amount: new BigNumber(total ?? 0).minus(used ?? 0).toFixed(),
    frozen: toTRX(own?.amount),
    delegated: toTRX(sum(...entries.filter((entry) => entry.delegateTo).map((entry) => entry.amount), 0)),
  };
}

export function parseTRXFreezeObject(account: TronAccountRecord): FreezeInfo | undefined {
  try {
    const { frozenList = [], bandwidthTotal, bandwidthUsed, energyTotal, energyUsed } = account.details ?? {};
    return {
      address: account.address ?? '',
      bandwidth: readResource(frozenList, 'BANDWIDTH', bandwidthTotal, bandwidthUsed),
      energy: readResource(frozenList, 'ENERGY', energyTotal, energyUsed),
    };
  } catch (error) {
    logError('pe_parse_trx_freeze_object', error);
    return undefined;
  }
}

/** An address's balances in the format of the back end. `amount` includes the frozen part, `totalFrozen`. */
interface AddressBalances {
  address: string;
  balances?: readonly {
    id: string | number;
    amount?: string | number | null;
    totalFrozen?: string | number | null;
    precision?: number | null;
  }[];
}

/** Returns the balances of each address by asset id, with the frozen part separate. */
export const parseAllAccountsBalanceAPI = (accounts: readonly AddressBalances[]) =>
  accounts.map(({ address, balances = [] }) => ({
    address,
    tokens: Object.fromEntries(
      balances.map(({ id, amount, totalFrozen, precision }) => {
        const frozen = new BigNumber(totalFrozen ?? 0);
        const balance = new BigNumber(amount ?? 0).minus(frozen).toNumber();
        return [String(id), { balance, frozen: frozen.toNumber(), precision: precision ?? 0 }];
      }),
    ),
  }));
