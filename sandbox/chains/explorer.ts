/** The page about a transaction that the wallet's links open. */
import { formatUnits } from 'ethers';
import { type BackEnd, Reply } from '../types.ts';
import type { ChainRecord, Ledger } from './records.ts';
import { DECIMALS } from './tokens.ts';

const STYLE = `
  :root { color-scheme: light dark; font: 15px/1.5 system-ui, sans-serif }
  body { margin: 0 auto; max-width: 42rem; padding: 1.5rem }
  dt { opacity: .65; margin-top: 1rem } dd { margin: 0; overflow-wrap: anywhere }`;

/** TRON's explorer names the transaction behind a "#", which only the page sees. */
const FOLLOW = `<script>
  const [hash] = location.hash.split('/').slice(-1);
  if (hash) location.replace(location.pathname.replace(/\\/$/, '') + '/tx/' + encodeURIComponent(hash));
</script>`;

const escaped = (text: string) => text.replace(/[&<>"']/g, (letter) => `&#${letter.charCodeAt(0)};`);

const page = (title: string, content: string, status = 200) =>
  new Reply(
    status,
    `<!doctype html><meta name="viewport" content="width=device-width"><title>${title}</title><style>${STYLE}</style><h1>${title}</h1>${content}`,
    { 'content-type': 'text/html; charset=utf-8' },
  );

export function createExplorer(ledger: Ledger): BackEnd {
  const { coin, blocks } = ledger;

  const write = (amount: bigint, decimals: number, symbol: string) =>
    `${formatUnits(amount, decimals).replace(/\.0$/, '')} ${symbol}`;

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
      'GET /': () => page(`${coin} explorer`, FOLLOW),
      'GET /tx/:hash': ({ params: { hash = '' } }) => {
        const record = ledger.record(hash);
        if (!record) return page('No such transaction', `<p>${escaped(hash)}</p>`, 404);
        const rows = Object.entries(rowsOf(record)).filter(([, value]) => value);
        return page(
          `${coin} transaction`,
          `<dl>${rows.map(([name, value]) => `<dt>${name}<dd>${escaped(String(value))}`).join('')}</dl>`,
        );
      },
    },
  };
}
