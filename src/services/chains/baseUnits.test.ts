/*
 * Sends 10 USDT through `ChainService` in a wallet sandbox and compares the base units that arrive
 * with the expected number. Setup funds one sender on both chains. Each case then replaces the
 * stored assets, asks for the fee and sends. Balances carry over between cases, so only the
 * difference counts.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { COIN } from '@wallet-sdk/coins';
import { beforeAll, expect, test, vi } from 'vitest';
import { FEES_PRIORITY } from '@/config/constants';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
/**
 * Static imports would be evaluated before the sandbox starts, so these modules are loaded
 * dynamically after it.
 */
const { ChainService } = await import('./ChainService');
const { reasonOf } = await import('./errors');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { walletSdk } = await import('@/wallet/sdk');

const PIN = '482913';
/** USDT has 6 decimals on ETH and 18 on BSC. The wallet's built-in lists contain USDT on ETH, but not on BSC. */
const USDT = { ETH: '0xdAC17F958D2ee523a2206206994597C13D831ec7', BSC: '0x55d398326f99059ff775485246999027b3197955' };
const { chains } = sandbox;
let from = '';
let to = '';

beforeAll(async () => {
  await walletSdk.generateKeyStore(PIN, `${'abandon '.repeat(11)}about`);
  const add = async (vaultNumber: number) => (await walletSdk.addAccount(PIN, COIN.ETH, 0, { vaultNumber })).address;
  from = await add(0);
  to = await add(1);
  await walletSdk.addAccount(PIN, COIN.BSC, 0);
  for (const coin of ['ETH', 'BSC'] as const) {
    chains.fund(coin, from, 10n ** 18n);
    // Even at 20 decimals, 10 tokens are 10 ** 21 units, so a wrong conversion wouldn't fail for
    // lack of tokens.
    chains.fund(coin, from, 10n ** 22n, USDT[coin]);
  }
});

// The last value is what must arrive, or null for a refusal. On ETH, the listed 6 decimals make 10
// tokens 10 ** 7 units; the stored 18 would make 10 ** 19.
test.each<[string, 'ETH' | 'BSC', { shown: number; stored?: number }, bigint | null]>([
  [
    "uses the decimals from the wallet's own lists, even if others are shown and stored",
    'ETH',
    { shown: 8, stored: 18 },
    10n ** 7n,
  ],
  ['uses the stored decimals if the amount was shown with the same ones', 'BSC', { shown: 18, stored: 18 }, 10n ** 19n],
  ['fails if no decimals are stored', 'BSC', { shown: 18 }, null],
  [
    'fails if the amount was shown with other decimals, which an exchange reported',
    'BSC',
    { shown: 20, stored: 18 },
    null,
  ],
  ['fails if a server has reported other decimals since the amount was shown', 'BSC', { shown: 18, stored: 20 }, null],
])('sending 10 tokens %s', async (_, coin, { shown, stored }, leaving) => {
  const family = COIN[coin];
  const id = USDT[coin];
  const { db } = openAccountsStore();
  db.write(() => {
    // Otherwise decimals stored by an earlier case would remain when `stored` is absent.
    db.delete(db.objects('Asset').records);
    if (stored) db.save('Asset', { id, name: 'USDT', abbr: 'USDT', family, precision: stored });
  });

  const before = chains.balance(coin, to, id);
  const token = { id, name: 'USDT', abbr: 'USDT', amount: '10', value: '100', precision: shown };
  const service = new ChainService(family);
  // `reasonOf` turns a rejection into its text, so the balance is checked after a refusal too.
  const fee = await service.calcFee({ from, to, token }, FEES_PRIORITY.HIGH).catch(reasonOf);
  const sent = await service.signAndBroadcast(PIN, { from, to, token }, FEES_PRIORITY.HIGH).catch(reasonOf);
  expect(chains.balance(coin, to, id) - before).toBe(leaving ?? 0n);
  if (leaving !== null) return;
  expect(fee).toContain('check the amount');
  expect(sent).toContain('check the amount');
});
