/** A second version of the site Orchard, which uses the library viem instead of ethers. */
import {
  createPublicClient,
  createWalletClient,
  custom,
  type EIP1193Provider,
  parseAbi,
  parseEther,
  parseUnits,
  recoverMessageAddress,
  recoverTypedDataAddress,
} from 'viem';
import { mainnet } from 'viem/chains';
import { onPress } from './actions';

/**
 * The wallet must have set this global before the script runs, because the listener below is added
 * at once.
 */
declare const ethereum: EIP1193Provider;

const GROVE = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const USDT = '0xdAC17F958D2ee523a2206206994597C13D831ec7';
const TOKEN = parseAbi(['function transfer(address to, uint256 amount) returns (bool)']);

const title = document.querySelector('header p');
/**
 * An empty list means that the page has no access to an account yet.
 */
const greet = ([account]: readonly string[]) => {
  if (title) title.textContent = account ? `Hello ${account}` : 'Choose an account of Ethereum to begin';
};
ethereum.on('accountsChanged', greet);
// eth_accounts only reads which accounts the page may already see. Asking for access is left to
// connect.
void ethereum.request({ method: 'eth_accounts' }).then(greet);

/**
 * Both kinds of client send their requests through the wallet's provider, so even waiting for a
 * receipt depends on the wallet.
 */
const chain = { chain: mainnet, transport: custom(ethereum) };
/**
 * Looks for a receipt every half second, so that the result appears soon after the block.
 */
const reader = createPublicClient({ ...chain, pollingInterval: 500 });

async function connect() {
  // The first client has no account and serves only to ask for one. The second is bound to that
  // account, so the calls below needn't name a sender.
  const [account] = await createWalletClient(chain).requestAddresses();
  if (!account) throw new Error('There is no account.');
  return createWalletClient({ ...chain, account });
}

/** Waits until the transaction is mined, and returns its status as the page receives it. */
async function follow(hash: `0x${string}`) {
  // A transaction that fails on the chain still has a receipt. It doesn't throw here but shows the
  // status "reverted".
  const { status } = await reader.waitForTransactionReceipt({ hash });
  return `Sent: ${hash} (${status})`;
}

onPress('login', async () => {
  const wallet = await connect();
  const message = `Sign in to Orchard\nNumber: ${Math.floor(Math.random() * 1e6)}`;
  // The address is recovered from the signature, so the page shows who really signed this text.
  return `Signed in as ${await recoverMessageAddress({ message, signature: await wallet.signMessage({ message }) })}`;
});

onPress('plant', async () => {
  const wallet = await connect();
  return follow(await wallet.sendTransaction({ to: GROVE, value: parseEther('0.01') }));
});

onPress('supply', async () => {
  const wallet = await connect();
  // The constant types let viem check the arguments against the ABI. With 6 decimals, 25 USDT
  // become 25,000,000 units.
  const call = { address: USDT, abi: TOKEN, functionName: 'transfer', args: [GROVE, parseUnits('25', 6)] } as const;
  return follow(await wallet.writeContract(call));
});

onPress('offer', async () => {
  const wallet = await connect();
  // The same object is signed and then used to recover the signer, so both steps see identical
  // data. viem takes a uint256 as a bigint, hence 12n.
  const offer = {
    domain: { name: 'Orchard', version: '1', chainId: 1, verifyingContract: GROVE },
    types: {
      Offer: [
        { name: 'fruit', type: 'string' },
        { name: 'crates', type: 'uint256' },
        { name: 'seller', type: 'address' },
      ],
    },
    primaryType: 'Offer',
    message: { fruit: 'Apples', crates: 12n, seller: wallet.account.address },
  } as const;
  return `Offered by ${await recoverTypedDataAddress({ ...offer, signature: await wallet.signTypedData(offer) })}`;
});
