/**
 * Client for TRON over the HTTP API of a node. Transactions are built here, from the id of the latest block, and never
 * by the node.
 *
 * The node's URL ends in /wallet, the path of its API. All requests are POST requests with addresses in readable form
 * (`visible`): getblock, getaccount, getcontract, listwitnesses, broadcasthex, gettransactionbyid,
 * gettransactionfrompending and gettransactioninfobyid. Token transfers also use triggerconstantcontract,
 * getaccountresource and getchainparameters.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { encodeCall } from '../abi.ts';
import { decodeTronAddress, readableTronAddress } from '../addresses/accounts.ts';
import { baseUnits } from '../amounts.ts';
import { list, record, text, unreadable } from '../answers.ts';
import { built, type Chain, type ChainContext, notBuilt, WAITING } from '../chain.ts';
import { COIN, OPERATION, RESOURCE } from '../coins.ts';
import { NoAnswer, Refused } from '../http.ts';
import type {
  ContractParameter,
  ResourceRequest,
  SdkBuild,
  SdkSendOptions,
  VoteRequest,
  WitnessList,
} from '../types.ts';
import type { TronContractName } from './contracts.ts';
import { type Step, simulate } from './simulation.ts';
import {
  type Block,
  buildTimeOf,
  type ContractFields,
  checkTransaction,
  encodeSigned,
  encodeTransaction,
  encodeVote,
  expirationOf,
  signMessage,
  signTransaction,
  transactionId,
} from './transaction.ts';

export interface TronChain extends Required<Omit<Chain, 'signTypedData' | 'isUnused'>> {
  /** Builds a transaction that freezes or unfreezes TRX, or withdraws the rewards of votes. */
  banking(address: string, request: ResourceRequest): Promise<SdkBuild>;
  vote(address: string, request: VoteRequest): Promise<SdkBuild>;
  latestBlock(): Promise<Block>;
  /** Returns how many votes an address gives each representative, by the representative's address. */
  votes(address: string): Promise<Record<string, number>>;
  /** Returns a page of the representatives, sorted by their votes. The first page is 1. */
  witnesses(page: number, size: number): Promise<WitnessList>;
}

/** Price of bandwidth: the sun that is burned for each byte of a transaction when the account has no bandwidth left. */
const BYTE_PRICE = 1_000;
/**
 * Bytes that the network counts for each transaction in addition to its content: for the encoding around it, for the
 * signature, and for the result.
 */
const FRAME_SIZE = 3 + 67 + 64;
const FREEZE_DAYS = 3;
const TRANSFER = 'transfer(address,uint256)';

/**
 * Errors of a TRON node: `BUSY` if the node had no capacity to answer, `UNREADABLE` if it couldn't decode the
 * transaction.
 */
const BUSY = /lack of computing resources/;
const UNREADABLE = /InvalidProtocolBuffer/;
/**
 * Codes that leave open whether the node has accepted a transaction: it may have the transaction, but couldn't process
 * or forward it. So the outcome is unknown.
 */
const UNDECIDED = /^(SERVER_BUSY|NO_CONNECTION|NOT_ENOUGH_EFFECTIVE_CONNECTION|BLOCK_UNSOLIDIFIED|OTHER_ERROR)$/;
/** The code for a transaction that the node has already. */
const DUPLICATE = 'DUP_TRANSACTION_ERROR';

export function createTronChain({ node, request }: ChainContext): TronChain {
  /** Sends a request to the node. Nodes return errors with status 200, so the body shows whether the request failed. */
  async function ask(path: string, body: object = {}) {
    const answer = record(await request(`${node}/${path}`, { body: { ...body, visible: true } }));
    if (answer.Error === undefined) return answer;
    const reason = String(answer.Error);
    if (BUSY.test(reason)) throw new NoAnswer('The TRON node is busy');
    throw new (UNREADABLE.test(reason) ? Refused : Error)(`The TRON node failed: ${reason}`);
  }

  /** Fetches an account. For an address that has never received anything, the node returns an empty record. */
  async function askAccount(address: string) {
    const account = await ask('getaccount', { address });
    if (account.address !== undefined && account.address !== address) throw unreadable();
    return account;
  }

  async function latestBlock(): Promise<Block> {
    const { blockID, block_header } = await ask('getblock', { detail: false });
    const id = blockId(blockID);
    const number = Number.parseInt(id.slice(0, 16), 16);
    return { id, number, time: Number(baseUnits(record(record(block_header).raw_data).timestamp, 'time')) };
  }

  async function plan<Name extends TronContractName>(
    address: string,
    name: Name,
    contract: ContractFields<Name>,
    feeLimit = 0n,
  ): Promise<SdkBuild> {
    const raw = encodeTransaction(name, contract, feeLimit, await latestBlock());
    // The most that the transaction can burn. The network uses the account's bandwidth and energy first, and burns TRX
    // only for the rest. A transfer to an address that is new to TRON costs another 1.1 TRX, which isn't included.
    const fees = BigInt((raw.length + FRAME_SIZE) * BYTE_PRICE) + feeLimit;
    return built(COIN.TRX, address, bytesToHex(raw), { fees: String(fees) });
  }

  type Call = Pick<SdkSendOptions, 'feeLimit'> & { contract: string; callValue?: string };

  /**
   * Builds a contract call, and the `Step` with which `simulate` can try the call before it is signed.
   * `simulatedParameters` replace the real parameters in the simulation.
   */
  async function planCall(
    from: string,
    { contract, feeLimit, callValue = '0' }: Call,
    method: string,
    parameters: ContractParameter[],
    simulatedParameters = parameters,
  ) {
    const value = baseUnits(callValue, 'value');
    const limit = baseUnits(feeLimit, 'fee limit');
    const data = encodeCall(method, parameters, contractForm);
    const fields = {
      owner_address: decodeTronAddress(from),
      contract_address: decodeTronAddress(contract),
      call_value: value,
      data,
    };
    const planned = await plan(from, 'TriggerSmartContract', fields, limit);
    const parameter = bytesToHex(encodeCall(method, simulatedParameters, contractForm).subarray(4));
    return { planned, step: stepOf(planned, value, { contract, method, parameter, feeLimit: limit }) };
  }

  type Transfer = Pick<SdkSendOptions, 'tokenID' | 'feeLimit'> & { to: string; amount: bigint };

  /**
   * Builds a transfer, and the `Step` with which `simulate` can try the transfer before it is signed. `taken` is the
   * amount of the same token that an earlier transfer uses up. The simulation adds this amount, because the earlier
   * transfer isn't on the chain yet.
   */
  async function planTransfer(from: string, { to, amount, tokenID, feeLimit }: Transfer, taken = 0n) {
    if (tokenID && !/^\d+$/.test(tokenID)) {
      const parameters = (units: bigint): ContractParameter[] => [{ address: to }, { uint256: String(units) }];
      const call = { contract: tokenID, feeLimit };
      return planCall(from, call, TRANSFER, parameters(amount), parameters(amount + taken));
    }
    const transfer = { owner_address: decodeTronAddress(from), to_address: decodeTronAddress(to), amount };
    const planned = tokenID
      ? await plan(from, 'TransferAssetContract', { ...transfer, asset_name: tokenID })
      : await plan(from, 'TransferContract', transfer);
    return { planned, step: stepOf(planned, tokenID ? 0n : amount) };
  }

  const chain: TronChain = {
    async build({ from, to, amount, options: { tokenID, feeLimit, first } }) {
      const before = first && { ...first, amount: baseUnits(first.amount) };
      const taken = before?.tokenID === tokenID ? before?.amount : 0n;
      const { planned, step } = await planTransfer(from, { to, amount, tokenID, feeLimit }, taken);
      const steps = [...(before ? [(await planTransfer(from, before)).step] : []), step];
      const refusal = steps.some(({ call }) => call) && (await simulate(ask, from, steps));
      return refusal ? notBuilt(COIN.TRX, from, refusal) : planned;
    },

    async call(from, contract, method, parameters, { isSimulated, ...options }) {
      const { planned, step } = await planCall(from, { contract, ...options }, method, parameters);
      const refusal = isSimulated && (await simulate(ask, from, [step]));
      return refusal ? notBuilt(COIN.TRX, from, refusal) : planned;
    },

    async banking(address, { operation, amount, resource = RESOURCE.BANDWIDTH, delegateTo }) {
      const owner = { owner_address: decodeTronAddress(address) };
      const target = { resource, receiver_address: delegateTo ? decodeTronAddress(delegateTo) : '' };
      switch (operation) {
        case OPERATION.FREEZE:
          return plan(address, 'FreezeBalanceContract', {
            ...owner,
            frozen_balance: baseUnits(amount),
            frozen_duration: FREEZE_DAYS,
            ...target,
          });
        case OPERATION.UNFREEZE:
          return plan(address, 'UnfreezeBalanceContract', { ...owner, ...target });
        case OPERATION.WITHDRAW:
          return plan(address, 'WithdrawBalanceContract', owner);
        default:
          throw new Error('TRON has no such operation');
      }
    },

    vote: async (address, { votes = [] }) =>
      plan(address, 'VoteWitnessContract', {
        owner_address: decodeTronAddress(address),
        votes: votes
          .flatMap(Object.entries)
          .map(([name, count]) => encodeVote(decodeTronAddress(name), baseUnits(count, 'number of votes'))),
      }),

    sign(rawTX, key) {
      const raw = hexToBytes(rawTX);
      checkTransaction(raw);
      return { rawTX, signature: base64.encode(signTransaction(raw, key)) };
    },

    transactionId: ({ rawTX }) => transactionId(hexToBytes(rawTX)),

    async submit({ rawTX, signature }) {
      const transaction = bytesToHex(encodeSigned(hexToBytes(rawTX), base64.decode(signature)));
      const { result, code, message } = await ask('broadcasthex', { transaction });
      if (result === true || code === DUPLICATE) return;
      if (UNDECIDED.test(text(code))) throw new NoAnswer(`The TRON node is out of order: ${code}`);
      throw new Refused(`TRON refused: ${code} ${readable(message)}`, text(code));
    },

    async find(id) {
      // The order of the two requests matters. When a transaction is mined, it moves from the pending ones to those
      // that can be found by id. In the other order, neither request might find it.
      if ((await ask('gettransactionfrompending', { value: id })).txID === id) return WAITING;
      const { txID, ret } = await ask('gettransactionbyid', { value: id });
      if (txID !== id) return undefined;
      // Right after a transaction is mined, the node may find the transaction but not yet return the number of its
      // block. Until then, the transaction counts as pending.
      const { blockNumber = null } = await ask('gettransactioninfobyid', { value: id });
      const isFailed = (list(ret)[0]?.contractRet ?? 'SUCCESS') !== 'SUCCESS';
      return { block: blockNumber === null ? null : Number(baseUnits(blockNumber, 'block')), isFailed };
    },

    // TRON has no nonces, so transactions never conflict with each other. Instead, each transaction has an expiry time.
    uses: () => [],
    ending: async ({ rawTX }) => ((await latestBlock()).time > expirationOf(hexToBytes(rawTX)) ? 'late' : undefined),
    now: async () => (await latestBlock()).time,
    age: async ({ rawTX }) => (await latestBlock()).time - buildTimeOf(hexToBytes(rawTX)),

    async account(address) {
      const { balance = 0, assetV2 } = await askAccount(address);
      const tokens = list(assetV2).map(({ key, value }) => ({
        id: text(key),
        // Some token balances are larger than the numbers that JSON can hold exactly (about 16 digits). `baseUnits`
        // would reject such a number, so it is converted here, and may be slightly off.
        balance: String(Number.isInteger(value) ? BigInt(value as number) : baseUnits(value, 'balance')),
      }));
      return {
        balance: String(baseUnits(balance, 'balance')),
        unconfirmedBalance: '0',
        unconfirmedTxs: 0,
        tokens: Object.fromEntries(tokens.map((token) => [token.id, token])),
        decimals: 6,
      };
    },

    latestBlock,

    async votes(address) {
      const votes = list((await askAccount(address)).votes).map(({ vote_address, vote_count }) => [
        readableTronAddress(text(vote_address)),
        Number(baseUnits(vote_count, 'number of votes')),
      ]);
      return Object.fromEntries(votes);
    },

    isContract: async (address) => 'contract_address' in (await ask('getcontract', { value: address })),

    signMessage: (...message) => `0x${bytesToHex(signMessage(...message))}`,

    async witnesses(page, size) {
      const all = list((await ask('listwitnesses')).witnesses)
        .map(({ address, url = '', voteCount = 0 }) => ({
          address: readableTronAddress(text(address)),
          url: text(url),
          votes: Number(baseUnits(voteCount, 'number of votes')),
        }))
        .sort((one, other) => other.votes - one.votes)
        .map((witness, place) => ({ ...witness, rank: place + 1, name: siteName(witness.url) || witness.address }));
      return {
        tronWitenesses: all.slice((page - 1) * size, page * size),
        totalVotes: all.reduce((sum, { votes }) => sum + votes, 0),
        totalPages: Math.ceil(all.length / size),
      };
    },
  };
  return chain;
}

const stepOf = ({ rawTX }: SdkBuild, value: bigint, call?: Step['call']): Step => ({
  size: rawTX.length / 2 + FRAME_SIZE,
  value,
  call,
});

/** Returns the 20 bytes of an address without TRON's first byte, as contract calls contain it. */
const contractForm = (address: string) => decodeTronAddress(address).subarray(1);

const siteName = (url: string) => url.replace(/^\w+:\/\/(www\.)?/, '').replace(/\/.*$/, '');

function blockId(value: unknown): string {
  const id = text(value);
  if (!/^[\da-f]{64}$/.test(id)) throw new Error('The node answered no block');
  return id;
}

/** Returns the reason of an error as text. Nodes write the reason in hexadecimal or as plain text. */
function readable(message: unknown): string {
  const reason = String(message ?? '');
  return /^([\da-f]{2})+$/i.test(reason) ? new TextDecoder().decode(hexToBytes(reason)) : reason;
}
