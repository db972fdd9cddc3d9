/*
 * Uses the wallet through the tron object in the window and the TronWeb instance that it carries.
 * Each button first asks for access to an account through connect. Payments and token calls are
 * built as unsigned transactions, then signed by the wallet and broadcast in send. The login
 * button only has a message signed and shows the address that the signature yields.
 */
import type { TronWeb } from 'tronweb';
import { onPress } from './actions';

interface Tron {
  tronWeb: TronWeb;
  request(call: { method: string }): Promise<string[]>;
  on(event: string, listener: (accounts: string[]) => void): void;
}

/**
 * May be undefined. Then the greeting is skipped, and the buttons report the missing wallet
 * through connect.
 */
const { tron } = window as unknown as { tron?: Tron };
const POOL = 'TRnEUa5YLeHxqP7nB6pHpTQrmKTbAibEnJ';
const USDT = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';

const title = document.querySelector('header p');
const greet = ([account]: string[]) => {
  if (title) title.textContent = account ? `Hello ${account}` : 'Choose an account of TRON to begin';
};

async function connect() {
  if (!tron) throw new Error('There is no wallet here.');
  await tron.request({ method: 'eth_requestAccounts' });
  return tron.tronWeb;
}

async function send(tronWeb: TronWeb, transaction: object) {
  const signed = await tronWeb.trx.sign(transaction as never);
  const { result, txid, message } = await tronWeb.trx.sendRawTransaction(signed as never);
  // The network's error message is hexadecimal, so it is decoded before it is shown.
  if (!result) throw new Error(message && tronWeb.toUtf8(message));
  return `Sent: ${txid}`;
}

tron?.on('accountsChanged', greet);
void tron?.request({ method: 'eth_accounts' }).then(greet);

onPress('login', async () => {
  const tronWeb = await connect();
  // The random number makes the text, and so the signature, differ between logins.
  const message = `Log in to Tidepool\nNumber: ${Math.floor(Math.random() * 1e6)}`;
  const signature = await tronWeb.trx.signMessageV2(message);
  const signer = await tronWeb.trx.verifyMessageV2(message, signature);
  return `Logged in as ${signer}`;
});

onPress('tip', async () => {
  const tronWeb = await connect();
  // In sun, millionths of a TRX: 5 TRX.
  return send(tronWeb, await tronWeb.transactionBuilder.sendTrx(POOL, 5_000_000));
});

/**
 * Builds a call of a token method that takes an address and an amount. The amount is in the
 * token's smallest units: with the 6 decimals of USDT, 2,000,000 is 2 USDT.
 */
async function callToken(method: string, amount: number) {
  const tronWeb = await connect();
  const parameters = [
    { type: 'address', value: POOL },
    { type: 'uint256', value: amount },
  ];
  const { transaction } = await tronWeb.transactionBuilder.triggerSmartContract(USDT, method, {}, parameters);
  return send(tronWeb, transaction);
}

onPress('supply', () => callToken('transfer(address,uint256)', 2_000_000));
// Moves no tokens, but allows POOL to take up to 100 USDT later.
onPress('approve', () => callToken('approve(address,uint256)', 100_000_000));
