/*
 * Finds a wallet through the events of EIP-6963 and uses it through ethers. The first wallet that
 * announces itself is kept, and every button reaches it through connect. Two buttons request
 * signatures and show the address recovered from them, and two send transactions and show the hash
 * without waiting for a block.
 */
import {
  BrowserProvider,
  Contract,
  type Eip1193Provider,
  parseEther,
  parseUnits,
  verifyMessage,
  verifyTypedData,
} from 'ethers';
import { onPress } from './actions';

const GROVE = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const USDT = '0xdAC17F958D2ee523a2206206994597C13D831ec7';

interface Announcement extends Event {
  detail: {
    info: { name: string };
    provider: Eip1193Provider & { on(event: string, listener: (accounts: string[]) => void): void };
  };
}

const title = document.querySelector('header p');
/**
 * Without access to an account the list is empty, so account is undefined and the invitation is
 * shown.
 */
const greet = ([account]: string[]) => {
  if (title) title.textContent = account ? `Hello ${account}` : 'Choose an account of Ethereum to begin';
};

let wallet: Announcement['detail']['provider'] | undefined;
window.addEventListener('eip6963:announceProvider', (event) => {
  // Several wallets may announce themselves, or one may do so repeatedly. Later announcements are
  // ignored, so greet is registered only once.
  if (wallet) return;
  wallet = (event as Announcement).detail.provider;
  wallet.on('accountsChanged', greet);
  void wallet.request({ method: 'eth_accounts' }).then(greet);
});
// Wallets answer this event with their announcement, so the listener above must already be there.
window.dispatchEvent(new Event('eip6963:requestProvider'));

async function connect() {
  if (!wallet) throw new Error('There is no wallet here.');
  // getSigner asks the wallet for access to an account if the page has none yet.
  return new BrowserProvider(wallet).getSigner();
}

onPress('login', async () => {
  const signer = await connect();
  const message = `Sign in to Orchard\nNumber: ${Math.floor(Math.random() * 1e6)}`;
  // Shows the address that the signature yields, not the one the wallet claims. A signature of a
  // different text would yield a different address.
  return `Signed in as ${verifyMessage(message, await signer.signMessage(message))}`;
});

onPress('plant', async () => {
  const signer = await connect();
  const { hash } = await signer.sendTransaction({ to: GROVE, value: parseEther('0.01') });
  return `Sent: ${hash}`;
});

onPress('supply', async () => {
  const token = new Contract(USDT, ['function transfer(address to, uint256 amount) returns (bool)'], await connect());
  // USDT has 6 decimals, so 25 becomes 25,000,000 units.
  const { hash } = await token.getFunction('transfer')(GROVE, parseUnits('25', 6));
  return `Sent: ${hash}`;
});

onPress('offer', async () => {
  const signer = await connect();
  const domain = { name: 'Orchard', version: '1', chainId: 1, verifyingContract: GROVE };
  const types = {
    Offer: [
      { name: 'fruit', type: 'string' },
      { name: 'crates', type: 'uint256' },
      { name: 'seller', type: 'address' },
    ],
  };
  const offer = { fruit: 'Apples', crates: 12, seller: signer.address };
  const signature = await signer.signTypedData(domain, types, offer);
  return `Offered by ${verifyTypedData(domain, types, offer, signature)}`;
});
