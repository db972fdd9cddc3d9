/*
 * Tests `readTransaction` from both sides: it must understand what TronWeb builds, and refuse
 * bytes or JSON that could mean something else. `BUILT` pairs a builder call with the fields
 * expected back, and the first test sends each pair through a sandbox node and the decoder. The
 * second test takes one of these transactions and falsifies its JSON form one value at a time. The
 * third needs no node, because it encodes its bytes by hand. `sandbox` and `tron` are set before
 * the tests run, so builders may only be called inside a test.
 */
import { bytesToHex, concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { TronWeb, type Types } from 'tronweb';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Sandbox, startSandbox } from '../../sandbox/index.ts';
import { encodeMessage } from '../protobuf.ts';
import type { TronContractName } from './contracts.ts';
import { readTransaction } from './reading.ts';

let sandbox: Sandbox;
let tron: TronWeb;
beforeAll(async () => {
  // The client below needs the sandbox's URL, so the sandbox has to be up first. It gets the
  // present time, the same clock from which the token sale in `BUILT` takes its start, one minute
  // ahead.
  sandbox = await startSandbox({ now: Date.now(), startingCoins: false });
  // The same key as that of `ME`, so the client's default account is the owner in each test.
  tron = new TronWeb({ fullHost: `${sandbox.url}/node/tron`, privateKey: '07'.repeat(32) });
});
afterAll(() => sandbox.close());

/**
 * Repeats one byte to a 32-byte key: '07' becomes 64 hexadecimal digits. The result is the
 * readable form of the address, which is also what the decoder returns, so the two can be compared
 * directly.
 */
const addressOf = (key: string) => TronWeb.address.fromPrivateKey(key.repeat(32)) as string;
const ME = addressOf('07');
const YOU = addressOf('08');
/**
 * In sun, so 40 TRX.
 */
const FEE = { feeLimit: 40_000_000 };
/**
 * A token id is text in most contracts, but a number in `TriggerSmartContract`, which is why that
 * entry expects `BigInt(TRC10)`.
 */
const TRC10 = '1002000';

type Builder = TronWeb['transactionBuilder'];
/** Transactions built by the chain's own library, which web pages use too. */
const BUILT: Partial<Record<TronContractName, [(make: Builder) => Promise<object>, Partial<Record<string, unknown>>]>> =
  {
    AccountCreateContract: [(make) => make.createAccount(YOU, ME), { account_address: YOU }],
    TransferContract: [(make) => make.sendTrx(YOU, 1_500_000, ME), { to_address: YOU, amount: 1_500_000n }],
    TransferAssetContract: [(make) => make.sendToken(YOU, 5, TRC10, ME), { asset_name: TRC10, amount: 5n }],
    VoteWitnessContract: [(make) => make.vote({ [YOU]: 7 }, ME), { votes: [{ vote_address: YOU, vote_count: 7n }] }],
    WitnessCreateContract: [(make) => make.applyForSR(ME, 'https://a.example'), { url: 'https://a.example' }],
    AssetIssueContract: [
      (make) =>
        make.createToken(
          {
            name: 'Coin',
            abbreviation: 'CN',
            description: 'd',
            url: 'https://a.example',
            totalSupply: 1000,
            trxRatio: 1,
            tokenRatio: 2,
            saleStart: Date.now() + 60_000,
            saleEnd: Date.now() + 120_000,
            frozenAmount: 1,
            frozenDuration: 1,
          } as never,
          ME,
        ),
      { name: 'Coin', abbr: 'CN', total_supply: 1000n, frozen_supply: [{ frozen_amount: 1n, frozen_days: 1n }] },
    ],
    WitnessUpdateContract: [(make) => make.updateWitness(ME, 'https://b.example'), { update_url: 'https://b.example' }],
    ParticipateAssetIssueContract: [(make) => make.purchaseToken(YOU, TRC10, 9, ME), { amount: 9n }],
    AccountUpdateContract: [(make) => make.updateAccount('Konto é', ME), { account_name: 'Konto é' }],
    FreezeBalanceContract: [
      (make) => make.freezeBalance(3_000_000, 3, 'ENERGY', ME, YOU),
      { frozen_balance: 3_000_000n, resource: 'ENERGY', receiver_address: YOU },
    ],
    UnfreezeBalanceContract: [(make) => make.unfreezeBalance('BANDWIDTH', ME), { resource: 'BANDWIDTH' }],
    WithdrawBalanceContract: [(make) => make.withdrawBlockRewards(ME), { owner_address: ME }],
    UpdateAssetContract: [
      (make) => make.updateToken({ description: 'x', url: 'https://c.example' }, ME),
      { description: 'x' },
    ],
    ProposalCreateContract: [(make) => make.createProposal({ key: 3, value: 11 } as never, ME), {}],
    ProposalApproveContract: [(make) => make.voteProposal(4, true, ME), { proposal_id: 4n, is_add_approval: true }],
    ProposalDeleteContract: [(make) => make.deleteProposal(4, ME), { proposal_id: 4n }],
    SetAccountIdContract: [(make) => make.setAccountId('0x6162636465666768', ME), {}],
    CreateSmartContract: [
      (make) =>
        make.createSmartContract(
          {
            abi: [{ type: 'constructor', inputs: [], stateMutability: 'payable', payable: true }] as never,
            bytecode: '6001',
            name: 'New',
            callValue: 8,
            ...FEE,
          },
          ME,
        ),
      { new_contract: expect.objectContaining({ name: 'New', bytecode: '6001', call_value: 8n }) },
    ],
    TriggerSmartContract: [
      async (make) => {
        const options = { ...FEE, callValue: 2, tokenValue: 3, tokenId: TRC10, txLocal: true };
        // This builder wraps the transaction in a result object, unlike the others. `enter()` has
        // no parameters, so the expected `data` is just the four-byte selector.
        return (await make.triggerSmartContract(YOU, 'enter()', options, [], ME)).transaction;
      },
      { contract_address: YOU, call_value: 2n, data: 'e97dcb62', call_token_value: 3n, token_id: BigInt(TRC10) },
    ],
    UpdateSettingContract: [(make) => make.updateSetting(YOU, 30, ME), { consume_user_resource_percent: 30n }],
    ExchangeCreateContract: [
      (make) => make.createTokenExchange(TRC10, 5, '1002001', 6, ME),
      { second_token_id: '1002001' },
    ],
    ExchangeInjectContract: [(make) => make.injectExchangeTokens(1, TRC10, 5, ME), { token_id: TRC10, quant: 5n }],
    ExchangeWithdrawContract: [(make) => make.withdrawExchangeTokens(1, TRC10, 5, ME), { exchange_id: 1n }],
    ExchangeTransactionContract: [(make) => make.tradeExchangeTokens(1, TRC10, 5, 6, ME), { expected: 6n }],
    UpdateEnergyLimitContract: [(make) => make.updateEnergyLimit(YOU, 9, ME), { origin_energy_limit: 9n }],
    AccountPermissionUpdateContract: [
      (make) => {
        // Both permissions share this list. One key of weight 1 reaches their threshold of 1.
        const keys = [{ address: YOU, weight: 1 }];
        const owner = { type: 0, permission_name: 'owner', threshold: 1, keys };
        const active = { type: 2, permission_name: 'active', threshold: 1, operations: 'ff'.repeat(32), keys };
        // The skipped argument is the witness permission. The single active permission comes back
        // as a list with one item.
        return make.updateAccountPermissions(ME, owner as never, undefined, active as never);
      },
      {
        owner: { permission_name: 'owner', threshold: 1n, keys: [{ address: YOU, weight: 1n }] },
        actives: [expect.objectContaining({ type: 'Active', operations: 'ff'.repeat(32) })],
      },
    ],
    ClearABIContract: [(make) => make.clearABI(YOU, ME), { contract_address: YOU }],
    UpdateBrokerageContract: [(make) => make.updateBrokerage(20, ME), { brokerage: 20n }],
    FreezeBalanceV2Contract: [
      (make) => make.freezeBalanceV2(4, 'ENERGY', ME),
      { frozen_balance: 4n, resource: 'ENERGY' },
    ],
    UnfreezeBalanceV2Contract: [(make) => make.unfreezeBalanceV2(4, 'BANDWIDTH', ME), { unfreeze_balance: 4n }],
    WithdrawExpireUnfreezeContract: [(make) => make.withdrawExpireUnfreeze(ME), { owner_address: ME }],
    DelegateResourceContract: [
      (make) => make.delegateResource(4, YOU, 'ENERGY', ME, true, 10),
      { balance: 4n, receiver_address: YOU, lock: true, lock_period: 10n },
    ],
    UnDelegateResourceContract: [(make) => make.undelegateResource(4, YOU, 'ENERGY', ME), { receiver_address: YOU }],
    CancelAllUnfreezeV2Contract: [(make) => make.cancelUnfreezeBalanceV2(ME), { owner_address: ME }],
  };

test.each(Object.entries(BUILT))(
  "%s: the decoded fields are those that the chain's own library has written",
  async (name, [build, fields]) => {
    // The builder runs only now, after `beforeAll`. The table itself is made while `tron` is still
    // undefined.
    const transaction = (await build(tron.transactionBuilder)) as Types.Transaction;
    const read = readTransaction(transaction.raw_data_hex);
    // `toMatchObject` ignores fields that aren't listed, so an entry with `{}` checks only the id,
    // the type and the owner.
    expect(read).toMatchObject({ id: transaction.txID, type: name, contract: { owner_address: ME, ...fields } });
    // Covers what the line above ignores: `agreesWith` goes through the names in the JSON form and
    // in the schema, and skips only fields of the kind `unread`.
    expect(read.agreesWith(transaction.raw_data)).toBe(true);
  },
);

test("a web page's description of a transaction is rejected if it differs from the bytes", async () => {
  const build = BUILT.AccountPermissionUpdateContract?.[0] as (make: Builder) => Promise<Types.Transaction>;
  const { raw_data, raw_data_hex } = await build(tron.transactionBuilder);
  const { agreesWith } = readTransaction(raw_data_hex);
  const told = JSON.stringify(raw_data);
  // Finds the values in the JSON text. In `"threshold":1,"keys"` it matches `1`, but not `"keys"`,
  // because a colon follows.
  const leaves = [...told.matchAll(/(?<=[:[,])("[^"]*"|\d+)(?!:)/g)];
  // If the pattern matched nothing, the loop would pass without checking anything.
  expect(leaves.length).toBeGreaterThan(15);
  for (const { 0: leaf, index } of leaves) {
    // The lie has the same JSON type as the value it replaces, so a check of types alone wouldn't
    // be enough to pass.
    const lie = leaf.startsWith('"') ? '"41ee"' : '77';
    // Starts from the true text each time, so exactly one value is wrong: `"threshold":1` becomes
    // `"threshold":77`.
    const changed = JSON.parse(told.slice(0, index) + lie + told.slice(index + leaf.length));
    expect(agreesWith(changed), `${leaf} at ${index}`).toBe(false);
  }
  // Pages can pass anything, so the answer must be false and not an exception. `agree` treats a
  // missing record as an empty one, which then lacks the decoded fields.
  for (const nonsense of [undefined, null, 5, 'x', [], {}, { contract: {} }, { contract: [null] }]) {
    expect(agreesWith(nonsense), JSON.stringify(nonsense)).toBe(false);
  }
});

test('bytes that a node would decode differently are refused', async () => {
  const owner = hexToBytes(TronWeb.address.toHex(ME));
  const other = hexToBytes(TronWeb.address.toHex(YOU));
  const fields = { owner: 1, to: 2, amount: 3 };
  const transfer = encodeMessage(fields, { owner, to: owner, amount: 5 });
  // The defaults give a valid transfer, so each refused case below changes one thing. `more` is
  // appended to the outermost message, where a protobuf decoder reads it as further fields.
  const wrap = (
    value: Uint8Array,
    type: number | bigint = 1,
    url = 'TransferContract',
    more: Uint8Array = new Uint8Array(),
  ) => {
    const parameter = encodeMessage({ url: 1, value: 2 }, { url: `type.googleapis.com/protocol.${url}`, value });
    const contract = encodeMessage({ type: 1, parameter: 2 }, { type, parameter });
    return bytesToHex(concatBytes(encodeMessage({ expiration: 8, contract: 11 }, { expiration: 1, contract }), more));
  };
  // Proves that `wrap` makes readable bytes. Otherwise the refusals below could all have the same
  // unrelated cause.
  const read = readTransaction(wrap(transfer));
  expect(read).toMatchObject({ type: 'TransferContract', contract: { to_address: ME, amount: 5n } });

  // For the negative amount, 24 is the tag of field 3 as a varint (3 × 8 + 0), and the ten bytes
  // after it are 2^64 − 1, which is −1 as a signed 64-bit number. The type 2^32 + 1 becomes 1, a
  // transfer, when cut to 32 bits. Cutting two hexadecimal digits removes one whole byte.
  const refused: Record<string, string> = {
    'a second receiver': wrap(concatBytes(transfer, encodeMessage({ to: 2 }, { to: other }))),
    'an unknown field': wrap(concatBytes(transfer, encodeMessage({ more: 9 }, { more: 1 }))),
    'a negative amount': wrap(
      concatBytes(encodeMessage(fields, { owner, to: owner }), Uint8Array.of(24, ...Array(9).fill(255), 1)),
    ),
    'a type of more than 32 bits': wrap(transfer, 2n ** 32n + 1n),
    'a type that does not exist': wrap(transfer, 20),
    'a contract whose type and name differ': wrap(transfer, 1, 'TransferAssetContract'),
    'a second contract': wrap(transfer, 1, 'TransferContract', encodeMessage({ contract: 11 }, { contract: transfer })),
    'an address that is too short': wrap(encodeMessage(fields, { owner, to: owner.subarray(1), amount: 5 })),
    'bytes that are cut off': wrap(transfer).slice(0, -2),
    'no bytes': '',
    "text that isn't hexadecimal": 'xy',
  };
  // Any error counts, since text that isn't hexadecimal already fails in `hexToBytes`, before the
  // decoder's own checks.
  for (const [fault, hex] of Object.entries(refused)) expect(() => readTransaction(hex), fault).toThrow();
});
