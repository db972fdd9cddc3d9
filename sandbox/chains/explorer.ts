/** A block explorer. Links in the wallet open its page about a transaction. */
import { formatUnits } from 'ethers';
import type { BackEnd } from '../types.ts';
import { escaped, factList, followHash, page } from '../webPage.ts';
import type { ChainRecord, Ledger } from './records.ts';
import { DECIMALS } from './tokens.ts';

export function createExplorer(ledger: Ledger): BackEnd {
  const { coin, blocks } = ledger;

  // `formatUnits` writes whole amounts with '.0', which is cut off: with 18 decimals, 2 * 10^18
  // becomes '2' and 15 * 10^17 stays '1.5'.
  const write = (amount: bigint, decimals: number, symbol: string) =>
    `${formatUnits(amount, decimals).replace(/\.0$/, '')} ${symbol}`;

  // `failed` is tested first, because a failed transaction is in a block too and would otherwise
  // appear as confirmed. The amount uses the token's decimals if there is a token, but the fee is
  // in the chain's coin in either case.
  function rowsOf({ hash, kind, token, amount, from, to, fee, time, block, failed, memo }: ChainRecord) {
    const confirmations = blocks.confirmations(block);
    return {
      Transaction: hash,
      Status: failed ? 'Failed' : confirmations ? `Confirmed in block ${block}` : 'Waiting for a block',
      Kind: kind,
      Amount: write(amount, token?.decimals ?? DECIMALS[coin], token?.symbol ?? coin),
      From: from.join(', '),
      To: to.join(', '),
      Fee: write(fee, DECIMALS[coin], coin),
      Memo: memo,
      Time: new Date(time).toUTCString(),
    };
  }

  return {
    prefix: `/node/${coin === 'TRX' ? 'tron' : coin.toLowerCase()}`,
    routes: {
      'GET /': () => page(`${coin} explorer`, followHash('tx')),
      'GET /tx/:hash': ({ params: { hash = '' } }) => {
        const record = ledger.record(hash);
        // The hash comes from the URL and goes into HTML, so it must be escaped.
        if (!record) return page('No such transaction', `<p>${escaped(hash)}</p>`, 404);
        return page(`${coin} transaction`, factList(rowsOf(record)));
      },
    },
  };
}
