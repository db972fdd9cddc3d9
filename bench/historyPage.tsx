/** The page that `history.ts` measures: the history of one account, in place of the wallet's first screen. */
import { COIN } from '@wallet-sdk/coins';
import { registerRootComponent } from 'expo';
import { type ReactNode, useEffect, useState } from 'react';
import { DATABASE_FILES } from '@/config/databaseFiles';
import { readDatabaseFiles } from '@/platform/database';
import { fileDriver } from '@/platform/database/fileDriver';
import type { Transaction } from '@/services/chains/types';

const ADDRESS = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const OTHER = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';

const transaction = (number: number): Partial<Transaction> => ({
  hash: number.toString(16).padStart(64, 'a'),
  assetId: '1',
  assetName: 'TRX',
  type: 1,
  block: 60_000_000 + number,
  amount: number / 7,
  status: 1,
  fromAddress: number % 3 ? ADDRESS : OTHER,
  toAddress: number % 3 ? OTHER : ADDRESS,
  timestamp: 1_700_000_000_000 + number * 60_000,
  confirmations: 20,
  family: COIN.TRX,
});

const PAGE = 20;

const nextFrame = () => new Promise(requestAnimationFrame);

async function load() {
  await readDatabaseFiles(DATABASE_FILES, fileDriver);
  const { Provider } = await import('react-redux');
  const { getTheme, ThemeProvider } = await import('@ui/theme');
  const { TransactionsScene } = await import('@/scenes/transactions/TransactionsScene');
  const { ChainService } = await import('@/services/chains/ChainService');
  const { clearTransactionList, loadTransactionsRealm, Types } = await import('@/store/slices/transactions');
  const { store } = await import('@/store/store');
  const { transactionStore } = await import('@/store/transactionStore');

  const isShown = () => document.querySelector('[data-testid="confirmation-transaction-status"]') !== null;

  /**
   * Shows some rows that aren't stored, and removes them again. Users have already seen other lists when they open a
   * history, so the extra time that the very first rows need must not be measured.
   */
  async function drawOtherRows() {
    const others = Array.from({ length: PAGE }, (_, number) => transaction(number)) as Transaction[];
    const list = new ChainService(COIN.TRX).parseTransactionsToUI(others, ADDRESS);
    store.dispatch({ type: Types.LOAD, payload: { list, currentPage: 1 } });
    while (!isShown()) await nextFrame();
    store.dispatch(clearTransactionList());
    while (isShown()) await nextFrame();
  }

  /** Returns the milliseconds from the dispatch until the frame with the first rows is on the screen. */
  async function showHistory() {
    await drawOtherRows();
    await nextFrame();
    const start = performance.now();
    store.dispatch(loadTransactionsRealm(COIN.TRX, ADDRESS));
    while (!isShown()) await nextFrame();
    await nextFrame();
    return performance.now() - start;
  }
  const fill = (length: number) => transactionStore.save(Array.from({ length }, (_, number) => transaction(number)));
  Object.assign(globalThis, { fill, showHistory });

  return (
    <Provider store={store}>
      <ThemeProvider value={getTheme()}>
        <TransactionsScene onSyncTransactions={() => {}} />
      </ThemeProvider>
    </Provider>
  );
}

function Page() {
  const [content, setContent] = useState<ReactNode>(null);
  useEffect(() => {
    void load().then(setContent);
  }, []);
  return content;
}

export const start = () => registerRootComponent(Page);
