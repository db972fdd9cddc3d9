/** Updates an accounts database of an older version to the current version. */

import { COIN } from '@wallet-sdk/coins';
import { DEFAULT_CURRENCY } from '@/config/constants';
import { AVA_ADDRESS, WALLET_TOKENS, type WalletToken, ZBTC_ADDRESS, ZETH_ADDRESS } from '@/config/tokens';
import type { Database, Migration } from '@/platform/database';
import { normalizeAssetId } from '@/utils/assets';
import { validateId } from '@/utils/texts';
import { createFlag } from './flags';
import type { AccountsSchema } from './schema';

/**
 * A step looks up the old state in `before` and writes to `after`. No step opens a write block
 * itself, though `createFlag` needs one, so the migration must run inside one.
 */
type Step = (before: Database<AccountsSchema>, after: Database<AccountsSchema>) => void;

/**
 * Adds to the new database those of the given assets that the old one lacks, each with a balance of 0 for the account
 * on its chain.
 */
function updateFixedTokens(
  before: Database<AccountsSchema>,
  after: Database<AccountsSchema>,
  tokens: readonly WalletToken[],
) {
  for (const token of tokens) {
    const { id, family, name, abbr, precision, icon, canStake, canFreeze, canVotes, hasTokens } = token;
    const known = before.objects('Asset').records.find((asset) => validateId(asset.id, id));
    // An asset that is already stored keeps its own id, so that the balance below links to that
    // record instead of a second one.
    const assetId = known?.id ?? normalizeAssetId(family, id);
    if (!known) {
      after.save('Asset', {
        id: assetId,
        name,
        abbr,
        family,
        precision,
        icon,
        canStake,
        canFreeze,
        canVotes,
        hasTokens,
        hide: false,
        hidePortfolio: false,
        fixed: true,
        options: createFlag(after, assetId, token),
      });
    }
    // Only the first account found on the token's chain gets a balance. Without such an account,
    // the asset is still added, just with no balance.
    const account = before.objects('Account').records.find((candidate) => candidate.family === family);
    if (!account) continue;
    const balanceId = `${account.address}-${id}`;
    // Saving over an existing balance would replace its amount with 0.
    if (before.objects('Balance').records.some((balance) => validateId(balance.id, balanceId))) continue;
    // The asset is looked up in `after`, because one that was added just above isn't in the old
    // database.
    const asset = after.objectForKey('Asset', assetId);
    after.save('Balance', { id: balanceId, value: '0', address: account.address, frozen: '0', asset });
  }
}

/**
 * The ids must match those in `WALLET_TOKENS` exactly. An id that isn't listed there is skipped
 * without an error.
 */
const addFixedTokens =
  (...ids: string[]): Step =>
  (before, after) =>
    updateFixedTokens(
      before,
      after,
      WALLET_TOKENS.filter(({ id }) => ids.includes(id)),
    );

const addCurrencyOnSnapshots: Step = (_, after) => {
  for (const snapshot of after.objects('Snapshot')) after.update(snapshot, { currency: DEFAULT_CURRENCY });
};

/**
 * Goes through `after`, so it also covers the tokens that the earlier steps have added. A currency
 * that is already set gets overwritten.
 */
const addCurrencyOnAssets: Step = (_, after) => {
  for (const asset of after.objects('Asset')) after.update(asset, { currency: DEFAULT_CURRENCY });
};

const addReservedBalance: Step = (_, after) => {
  for (const balance of after.objects('Balance')) after.update(balance, { reservedValue: '0' });
};

/**
 * With the family in the key, the same address can be stored once per chain. For example, family 1
 * and address TOld give 1-TOld. The old records aren't removed.
 */
const migrateAccountToAccounts2: Step = (before, after) => {
  for (const account of before.objects('Account')) {
    after.save('Account2', { ...account, id: `${account.family}-${account.address}` });
  }
};

const migrateBSCName: Step = (_, after) => {
  const asset = after.objectForKey('Asset', COIN.BSC);
  if (asset) after.update(asset, { abbr: 'BNB' });
};

/**
 * The steps of the migration. Each runs if the version of the older database is lower than the number in front of the
 * step.
 */
const STEPS: readonly (readonly [below: number, step: Step])[] = [
  [101, addFixedTokens(ZBTC_ADDRESS, ZETH_ADDRESS)],
  [102, addCurrencyOnSnapshots],
  [103, addFixedTokens(AVA_ADDRESS)],
  [104, addCurrencyOnAssets],
  [105, addReservedBalance],
  [108, migrateAccountToAccounts2],
  [109, migrateBSCName],
];

export const migrateAccounts: Migration<AccountsSchema> = (before, after, oldVersion) => {
  // The steps run in the order of the table. Version 103, for example, skips the first three and
  // starts with 104, as 103 isn't below 103.
  for (const [below, step] of STEPS) if (oldVersion < below) step(before, after);
};
