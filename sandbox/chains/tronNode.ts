/** The HTTP API of TRON's nodes, with all calls below /wallet and /walletsolidity. */
import { utils } from 'tronweb';
import type { Answer, SandboxRequest } from '../types.ts';
import { Refusal } from './refusal.ts';
import type { Resource, TronAccount } from './tronAccounts.ts';
import { ENERGY_PRICE } from './tronContracts.ts';
import { BYTE_PRICE, type TronLedger, type TronRecord } from './tronLedger.ts';
import { readTransaction, splitTransaction } from './tronTransaction.ts';

type Json = Record<string, unknown>;

const { fromHex, toHex } = utils.address;
/**
 * Some reply fields carry text as the hexadecimal form of its UTF-8 bytes: 'OK' becomes 4f4b.
 */
const hexOf = (text: string) => Buffer.from(text).toString('hex');

/** TRON's nodes leave out fields that are zero or empty. */
const withoutEmpty = (fields: Json): Json =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value && !(Array.isArray(value) && !value.length)));

/**
 * Returns a table from a method and path, such as `POST /wallet/getaccount`, to the function that
 * answers it. All handlers close over the same ledger, so a broadcast transaction shows up in
 * later lookups.
 */
export function createTronRoutes(ledger: TronLedger): Record<string, Answer> {
  const { accounts, blocks, witnesses, contracts } = ledger;

  // `write` decides the form of every address in the reply: `String` leaves it as the ledger holds
  // it, `toHex` converts it.
  function describeAccount(account: TronAccount, write: (address: string) => string): Json {
    // A frozen amount is either the account's own or lent to a receiver. Each entry therefore
    // counts here or in `delegated`, not in both.
    const own = (resource: Resource) =>
      account.frozen
        .filter((one) => one.resource === resource && !one.receiver)
        .map(({ amount, expires }) => ({ frozen_balance: Number(amount), expire_time: expires }));
    // Adds up what was lent to others. Entries of 5 and 7 with a receiver give 12, while one
    // without a receiver adds 0.
    const delegated = (resource: Resource) =>
      account.frozen.reduce(
        (sum, one) => sum + (one.resource === resource && one.receiver ? Number(one.amount) : 0),
        0,
      );
    // `withoutEmpty` doesn't look into nested objects, so `account_resource` needs a call of its
    // own. It stays in the reply as an empty object if nothing is frozen for energy, because an
    // object without fields still counts as a value.
    return withoutEmpty({
      address: write(account.address),
      balance: Number(account.balance),
      create_time: account.created,
      latest_withdraw_time: account.lastWithdrawal,
      frozen: own('BANDWIDTH'),
      delegated_frozen_balance_for_bandwidth: delegated('BANDWIDTH'),
      account_resource: withoutEmpty({
        frozen_balance_for_energy: own('ENERGY')[0],
        delegated_frozen_balance_for_energy: delegated('ENERGY'),
      }),
      votes: account.votes.map(({ address, count }) => ({ vote_address: write(address), vote_count: count })),
      assetV2: [...account.assets].map(([key, value]) => ({ key, value: Number(value) })),
    });
  }

  // Unused resources disappear from the reply, so a client has to read a missing field as 0.
  const describeResources = (account: TronAccount): Json =>
    withoutEmpty({
      freeNetUsed: accounts.used(account, 'free'),
      freeNetLimit: accounts.limit(account, 'free'),
      NetUsed: accounts.used(account, 'BANDWIDTH'),
      NetLimit: accounts.limit(account, 'BANDWIDTH'),
      EnergyUsed: accounts.used(account, 'ENERGY'),
      EnergyLimit: accounts.limit(account, 'ENERGY'),
      tronPowerUsed: accounts.votesOf(account),
      tronPowerLimit: accounts.power(account),
    });

  // A record without `source` has no signed bytes to show and becomes an empty object, also inside
  // a block's list. Without an `effect`, the result counts as SUCCESS.
  function describeTransaction({ source, effect }: TronRecord): Json {
    if (!source) return {};
    const { id, hex, signatures, content } = source;
    const ret = [{ contractRet: effect?.result ?? 'SUCCESS' }];
    return { ret, signature: signatures, txID: id, raw_data: content, raw_data_hex: hex };
  }

  // Conditions that don't hold yield `false` or `undefined`, which `withoutEmpty` then drops, so
  // `result` appears only for failed transactions. `contractResult` always stays: without output
  // it is a list with one empty string, and such a list isn't empty.
  const describeOutcome = ({ hash, block, time, fee, resources, effect, source }: TronRecord): Json =>
    withoutEmpty({
      id: hash,
      fee: Number(fee),
      blockNumber: block,
      blockTimeStamp: time,
      contractResult: [effect?.output?.slice(2) ?? ''],
      contract_address: source?.contract.contract_address,
      result: effect?.record.failed && 'FAILED',
      resMessage: effect?.result === 'REVERT' && hexOf('REVERT opcode executed'),
      receipt: withoutEmpty({
        net_usage: resources?.bandwidth,
        energy_usage_total: resources?.energy,
        result: effect?.result,
      }),
    });

  /**
   * Looks up a transaction: among the mined transactions if `isInBlock` is true, otherwise among the pending ones. If
   * the transaction isn't found, the reply is empty, as on real nodes.
   */
  const lookFor = (isInBlock: boolean, describe: (record: TronRecord) => Json) => (request: Json) => {
    // A pending transaction has 0 confirmations. `gettransactionfrompending` finds it, while
    // `gettransactionbyid` replies with an empty object until it is mined.
    const found = ledger.record(String(request.value));
    return found && blocks.confirmations(found.block) > 0 === isInBlock ? describe(found) : {};
  };

  const lookUp = (describe: (account: TronAccount, request: Json) => Json) => (request: Json) => {
    // `fromHex` returns a readable address unchanged, so requests can use either form.
    const account = ledger.account(fromHex(String(request.address)));
    return account ? describe(account, request) : {};
  };

  // Books a signed transaction and turns a refusal into a normal reply with a code.
  // `readTransaction` runs before the `try`, so bytes that can't be read are reported by `answer`
  // as `Error` instead. `write` sets the form of the message: plain for `broadcasthex`,
  // hexadecimal for `broadcasttransaction`.
  function accept(hex: string, signatures: string[], write: (message: string) => string) {
    const transaction = readTransaction(hex, signatures);
    try {
      return { result: true, txid: ledger.accept(transaction) };
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      return { result: false, code: error.code, txid: transaction.id, message: write(error.message) };
    }
  }

  function askContract({ owner_address, contract_address, function_selector, parameter = '', data }: Json) {
    // The selector is the first four bytes of the signature's hash, here with its 0x prefix:
    // `transfer(address,uint256)` gives 0xa9059cbb. It goes unused if the request brings its own
    // `data`.
    const selector = utils.ethersUtils.keccak256(Buffer.from(String(function_selector))).slice(0, 10);
    const call = data ? `0x${data}` : `${selector}${parameter}`;
    try {
      // Only asks the ledger for the call's output and energy. Nothing is signed or broadcast on
      // this path.
      const { gas, output } = ledger.ask(fromHex(String(owner_address)), fromHex(String(contract_address)), call);
      const transaction = { ret: [{}] };
      return { result: { result: true }, energy_used: gas, constant_result: [output.slice(2)], transaction };
    } catch (error) {
      // A refused call gets a code and no output or energy. Any other error falls through to the
      // reply for a revert.
      if (error instanceof Refusal) {
        return {
          result: { code: 'CONTRACT_VALIDATE_ERROR', message: hexOf(`Contract validate error : ${error.message}`) },
        };
      }
      // When a simulated call reverts, the node still reports success. The failure is inside the result.
      const result = { result: true, message: hexOf('REVERT opcode executed') };
      // The energy is a fixed figure, not a measured one.
      return { result, energy_used: 3000, constant_result: [''], transaction: { ret: [{ ret: 'FAILED' }] } };
    }
  }

  /** Builds the transaction for a contract call. The caller checks and signs the transaction. */
  function prepareCall(request: Json) {
    const { owner_address, contract_address, function_selector, parameter = '', data, call_value, fee_limit } = request;
    // Unlike in `askContract`, the 0x prefix is cut off too, because `data` in a transaction is
    // plain hexadecimal.
    const selector = utils.ethersUtils.keccak256(Buffer.from(String(function_selector))).slice(2, 10);
    // A `call_value` of 0 is left out, like any other empty field.
    const value = withoutEmpty({
      data: data ?? `${selector}${parameter}`,
      owner_address,
      contract_address,
      call_value,
    });
    const type = 'TriggerSmartContract';
    // The transaction names this block as its reference. `ref_block_bytes` holds the low 16 bits
    // of the height as four digits: 70,000 is 0x11170, which gives 1170. `ref_block_hash` takes
    // digits 16 to 31 of the block's id.
    const height = blocks.height();
    // `txID` and `raw_data_hex` start empty because both are derived from `raw_data` below.
    // Changing `raw_data` after that step would leave them out of date. The transaction expires 60
    // seconds after the chain's current time.
    const transaction = {
      visible: false,
      txID: '',
      raw_data_hex: '',
      raw_data: {
        contract: [{ parameter: { value, type_url: `type.googleapis.com/protocol.${type}` }, type }],
        ref_block_bytes: (height & 0xffff).toString(16).padStart(4, '0'),
        ref_block_hash: ledger.blockId(height).slice(16, 32),
        expiration: blocks.now() + 60_000,
        timestamp: blocks.now(),
        fee_limit,
      },
    };
    const packed = utils.transaction.txJsonToPb(transaction as never);
    // The id is the hash of the packed raw data. TronWeb returns it with a 0x prefix, which the
    // API's ids don't have.
    transaction.txID = utils.transaction.txPbToTxID(packed).replace(/^0x/, '');
    transaction.raw_data_hex = utils.transaction.txPbToRawDataHex(packed).toLowerCase();
    return { result: { result: true }, transaction };
  }

  // Describes the newest block. `transactions` is missing both when it wasn't asked for and when
  // the block has none.
  function describeBlock(withTransactions: boolean) {
    const number = blocks.height();
    const raw_data = { number, parentHash: ledger.blockId(number - 1), version: 31, timestamp: blocks.now() };
    return withoutEmpty({
      blockID: ledger.blockId(number),
      block_header: { raw_data },
      transactions: withTransactions && ledger.inBlock(number).map(describeTransaction),
    });
  }

  /**
   * The node's API calls. If a request contains `visible`, addresses in the reply are in their readable form, otherwise
   * in hexadecimal.
   */
  const calls: Record<string, (request: Json) => unknown> = {
    getnowblock: () => describeBlock(true),
    // Only the boolean `true` counts. In a query string, `detail=true` arrives as text and gives a
    // block without transactions.
    getblock: ({ detail }) => describeBlock(detail === true),
    getchainparameters: () => ({
      chainParameter: [
        { key: 'getTransactionFee', value: BYTE_PRICE },
        { key: 'getEnergyFee', value: ENERGY_PRICE },
        { key: 'getAllowUpdateAccountName' },
      ],
    }),
    getaccount: lookUp((account, { visible }) => describeAccount(account, visible ? String : toHex)),
    getaccountresource: lookUp(describeResources),
    getcontract: ({ value, visible }) => {
      const address = fromHex(String(value));
      const contract = contracts.get(address);
      return contract ? { contract_address: visible ? address : toHex(address), name: contract.name } : {};
    },
    // Votes cast by the sandbox's accounts come on top of the witness's starting votes:
    // 640,000,000 and 10 cast votes give 640,000,010.
    listwitnesses: ({ visible }) => ({
      witnesses: witnesses.map(({ address, url, votes }) => ({
        address: visible ? address : toHex(address),
        voteCount: votes + accounts.totalVotes(address),
        url: visible ? url : hexOf(url),
        isJobs: true,
      })),
    }),
    triggerconstantcontract: askContract,
    triggersmartcontract: prepareCall,
    gettransactionbyid: lookFor(true, describeTransaction),
    gettransactionfrompending: lookFor(false, describeTransaction),
    gettransactioninfobyid: lookFor(true, describeOutcome),
    // The reply of `accept` is spread last, so the code of a refusal replaces SUCCESS. An accepted
    // transaction brings no code and keeps it.
    broadcasthex: ({ transaction }) => {
      const { hex, signatures } = splitTransaction(String(transaction));
      return { code: 'SUCCESS', message: '', ...accept(hex, signatures, String) };
    },
    // The signature may be a single string or a list; `flat` makes a list of both.
    broadcasttransaction: ({ raw_data_hex, signature }) =>
      accept(String(raw_data_hex), [signature].flat().map(String), hexOf),
  };

  const answer =
    (call: (request: Json) => unknown) =>
    ({ body, query }: SandboxRequest) => {
      try {
        // Fields of the body win over query parameters of the same name. A body that is plain text
        // is ignored.
        return call({ ...Object.fromEntries(query), ...(typeof body === 'string' ? {} : (body as Json)) });
      } catch (error) {
        // Only a `Refusal` becomes a reply. Other errors are passed on, so that bugs in the
        // sandbox don't look like answers of a node.
        if (!(error instanceof Refusal)) throw error;
        return { Error: error.message };
      }
    };

  // Registers each call four times, for two folders and two methods, with the same behaviour under
  // each.
  return Object.fromEntries(
    Object.entries(calls).flatMap(([name, call]) =>
      ['/wallet', '/walletsolidity'].flatMap((folder) =>
        ['GET', 'POST'].map((method) => [`${method} ${folder}/${name}`, answer(call)]),
      ),
    ),
  );
}
