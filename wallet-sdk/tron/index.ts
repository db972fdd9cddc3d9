/**
 * TRON over its node's HTTP interface. Transactions are built here, from the latest block's id, and never by the node.
 *
 * The node's address ends in /wallet, where its calls lie. Asked by POST, with addresses in their readable form
 * ("visible"): getblock, getaccount, getcontract, listwitnesses, broadcasthex, gettransactionbyid,
 * gettransactionfrompending, gettransactioninfobyid; and for tokens triggerconstantcontract, getaccountresource,
 * getchainparameters.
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
import {
  type Block,
  type ContractFields,
  checkTransaction,
  encodeSigned,
  encodeTransaction,
  encodeVote,
  expirationOf,
  LIFETIME,
  signMessage,
  signTransaction,
  transactionId,
} from './transaction.ts';
import { type Step, tryOut } from './trial.ts';

export interface TronChain extends Required<Omit<Chain, 'signTypedData' | 'isUnused'>> {
  /** Freezes, unfreezes, or withdraws the rewards of votes. */
  banking(address: string, request: ResourceRequest): Promise<SdkBuild>;
  vote(address: string, request: VoteRequest): Promise<SdkBuild>;
  /** The representatives by their votes, from page 1. */
  witnesses(page: number, size: number): Promise<WitnessList>;
}

/** Sun that each byte burns when the address has no bandwidth left. */
const BYTE_PRICE = 1_000;
/** What the network counts beside a transaction's own bytes: its frame, its signature, and room for its result. */
const FRAME_SIZE = 3 + 67 + 64;
const FREEZE_DAYS = 3;
const TRANSFER = 'transfer(address,uint256)';

/** The errors of a node that had no time for a question, and of one that couldn't read what it was handed. */
const BUSY = /lack of computing resources/;
const UNREADABLE = /InvalidProtocolBuffer/;
/** What a node says of a transaction that it may have, but couldn't deal with or hand on. */
const UNDECIDED = /^(SERVER_BUSY|NO_CONNECTION|NOT_ENOUGH_EFFECTIVE_CONNECTION|BLOCK_UNSOLIDIFIED|OTHER_ERROR)$/;
/** What a transaction is told that comes twice. */
const DUPLICATE = 'DUP_TRANSACTION_ERROR';

export function createTronChain({ node, request }: ChainContext): TronChain {
  /** Nodes answer their errors with status 200. */
  async function ask(path: string, body: object = {}) {
    const answer = record(await request(`${node}/${path}`, { body: { ...body, visible: true } }));
    if (answer.Error === undefined) return answer;
    const reason = String(answer.Error);
    if (BUSY.test(reason)) throw new NoAnswer('The TRON node is busy');
    throw new (UNREADABLE.test(reason) ? Refused : Error)(`The TRON node failed: ${reason}`);
  }

  async function latestBlock(): Promise<Block> {
    const { blockID, block_header } = await ask('getblock', { detail: false });
    return { id: blockId(blockID), time: Number(baseUnits(record(record(block_header).raw_data).timestamp, 'time')) };
  }

  async function plan<Name extends TronContractName>(
    address: string,
    name: Name,
    contract: ContractFields<Name>,
    feeLimit = 0n,
  ): Promise<SdkBuild> {
    const raw = encodeTransaction(name, contract, feeLimit, await latestBlock());
    // The most that it burns: bandwidth and energy are taken first. A receiver that is new to TRON adds 1.1 TRX.
    const fees = BigInt((raw.length + FRAME_SIZE) * BYTE_PRICE) + feeLimit;
    return built(COIN.TRX, address, bytesToHex(raw), { fees: String(fees) });
  }

  type Call = Pick<SdkSendOptions, 'feeLimit'> & { contract: string; callValue?: string };

  /** `tried` are the parameters to try it with, where they are others. */
  async function planCall(
    from: string,
    { contract, feeLimit, callValue = '0' }: Call,
    method: string,
    parameters: ContractParameter[],
    tried = parameters,
  ) {
    const value = baseUnits(callValue, 'value');
    const limit = baseUnits(feeLimit, 'fee limit');
    const data = encodeCall(method, parameters, contractForm);
    const fields = {
      owner_address: decodeTronAddress(from),
      contract_address: decodeTronAddress(contract),
      ...{ call_value: value, data },
    };
    const planned = await plan(from, 'TriggerSmartContract', fields, limit);
    const parameter = bytesToHex(encodeCall(method, tried, contractForm).subarray(4));
    return { planned, step: stepOf(planned, value, { contract, method, parameter, feeLimit: limit }) };
  }

  type Transfer = Pick<SdkSendOptions, 'tokenID' | 'feeLimit'> & { to: string; amount: bigint };

  /** `taken` is what another transfer takes of the same token before. */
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
      const refusal = steps.some(({ call }) => call) && (await tryOut(ask, from, steps));
      return refusal ? notBuilt(COIN.TRX, from, refusal) : planned;
    },

    async call(from, contract, method, parameters, { isTried, ...options }) {
      const { planned, step } = await planCall(from, { contract, ...options }, method, parameters);
      const refusal = isTried && (await tryOut(ask, from, [step]));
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
      // In this order: a block that comes meanwhile takes it from the waiting ones to those that can be found by their id.
      if ((await ask('gettransactionfrompending', { value: id })).txID === id) return WAITING;
      const { txID, ret } = await ask('gettransactionbyid', { value: id });
      if (txID !== id) return undefined;
      // Its block is told last.
      const { blockNumber = null } = await ask('gettransactioninfobyid', { value: id });
      const isFailed = (list(ret)[0]?.contractRet ?? 'SUCCESS') !== 'SUCCESS';
      return { block: blockNumber === null ? null : Number(baseUnits(blockNumber, 'block')), isFailed };
    },

    // Each has a time of its own: one doesn't keep the next from being taken.
    uses: () => [],
    ending: async ({ rawTX }) => ((await latestBlock()).time > expirationOf(hexToBytes(rawTX)) ? 'late' : undefined),
    now: async () => (await latestBlock()).time,
    age: async ({ rawTX }) => (await latestBlock()).time - (expirationOf(hexToBytes(rawTX)) - LIFETIME),

    async account(address) {
      const { address: owner, balance = 0, assetV2 } = await ask('getaccount', { address });
      // An account that nobody has paid yet is an empty record.
      if (owner !== undefined && owner !== address) throw unreadable();
      const tokens = list(assetV2).map(({ key, value }) => ({
        id: text(key),
        // JSON keeps 16 digits of a number, and some tokens are counted in more.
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
  ...{ value, call },
});

/** Contracts write addresses without their chain's mark. */
const contractForm = (address: string) => decodeTronAddress(address).subarray(1);

const siteName = (url: string) => url.replace(/^\w+:\/\/(www\.)?/, '').replace(/\/.*$/, '');

function blockId(id: unknown): string {
  if (!/^[\da-f]{64}$/.test(text(id))) throw new Error('The node answered no block');
  return id as string;
}

/** Nodes write their reasons in hexadecimal or as they are. */
function readable(message: unknown): string {
  const reason = String(message ?? '');
  return /^([\da-f]{2})+$/i.test(reason) ? new TextDecoder().decode(hexToBytes(reason)) : reason;
}
