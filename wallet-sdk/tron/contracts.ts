/**
 * All types of contracts that a TRON transaction can contain, with their numbers and their fields. The names are those
 * of the chain itself.
 */

/** The type of a field's value. */
export type Kind =
  | 'address'
  /** An amount of TRX, in sun, its smallest unit. */
  | 'sun'
  | 'number'
  /** A whole number of 32 bits. Nodes ignore the higher bits of a larger number. */
  | 'short'
  | 'flag'
  | 'bytes'
  | 'text'
  /** A value that has no effect on the chain, so it isn't decoded. */
  | 'unread'
  /** An enum value. The transaction contains its number, which counts these names from 0. */
  | { names: readonly string[] }
  | { record: Fields }
  | { list: Kind };
/**
 * Maps each field's name to its number in the Protocol Buffers encoding and the kind of its value.
 * The encoding contains the numbers but not the names, so a wrong number would put a value into
 * another field without a type error. `Kind` and `Fields` refer to each other, so records and
 * lists can be nested, as in the `keys` of a permission.
 */
export type Fields = { readonly [name: string]: readonly [id: number, kind: Kind] };

/**
 * Spread into the contracts whose field 1 is the owner. `TransferAssetContract`,
 * `AccountUpdateContract` and `SetAccountIdContract` have the owner in field 2, so they declare it
 * themselves. Without `as const`, the pair would widen to an array of strings and numbers, which
 * `Fields` doesn't accept.
 */
const OWNER = { owner_address: [1, 'address'] } as const;
/**
 * For contracts that act on an existing smart contract. `CreateSmartContract` can't use it,
 * because its field 2 is a whole record.
 */
const CONTRACT = { ...OWNER, contract_address: [2, 'address'] } as const;
/**
 * The order is part of the encoding: ENERGY is 1 because it comes second. A name inserted before
 * others would change their numbers. The number of the field itself differs between contracts: 10
 * in `FreezeBalanceContract`, but 3 in `FreezeBalanceV2Contract`.
 */
const RESOURCE = { names: ['BANDWIDTH', 'ENERGY', 'TRON_POWER'] };
/**
 * `quant` counts units of the token in `token_id`, so its kind is 'number' and not 'sun'.
 */
const ON_EXCHANGE = { ...OWNER, exchange_id: [2, 'number'], token_id: [3, 'text'], quant: [4, 'number'] } as const;

/**
 * Signatures are sufficient when the weights of their keys add up to at least `threshold`: with a
 * threshold of 2, two keys of weight 1 are enough. `operations` is a bit mask of the contract
 * types that an active permission allows. The position of a bit is the type number in `CONTRACTS`.
 */
const permission: Kind = {
  record: {
    type: [1, { names: ['Owner', 'Witness', 'Active'] }],
    id: [2, 'short'],
    permission_name: [3, 'text'],
    threshold: [4, 'number'],
    parent_id: [5, 'short'],
    operations: [6, 'bytes'],
    keys: [7, { list: { record: { address: [1, 'address'], weight: [2, 'number'] } } }],
  },
};

/**
 * `consume_user_resource_percent` and `origin_energy_limit` can be changed later by
 * `UpdateSettingContract` and `UpdateEnergyLimitContract`, where each is field 3 instead of 6 and
 * 8.
 */
const newContract: Kind = {
  record: {
    origin_address: [1, 'address'],
    contract_address: [2, 'address'],
    abi: [3, 'unread'],
    bytecode: [4, 'bytes'],
    call_value: [5, 'sun'],
    consume_user_resource_percent: [6, 'number'],
    name: [7, 'text'],
    origin_energy_limit: [8, 'number'],
  },
};

/**
 * The type numbers have gaps, such as between 6 and 8, so they are written out and don't follow
 * from the order of the entries. The kind of an amount depends on what is paid:
 * `ParticipateAssetIssueContract` pays sun for a token, but `TransferAssetContract` moves units of
 * the token itself. `satisfies` checks the shape of the entries and still keeps their literal
 * names, which the types below need. An annotation would reduce the field names to plain strings.
 */
const CONTRACTS = {
  AccountCreateContract: [
    0,
    { ...OWNER, account_address: [2, 'address'], type: [3, { names: ['Normal', 'AssetIssue', 'Contract'] }] },
  ],
  TransferContract: [1, { ...OWNER, to_address: [2, 'address'], amount: [3, 'sun'] }],
  TransferAssetContract: [
    2,
    { asset_name: [1, 'text'], owner_address: [2, 'address'], to_address: [3, 'address'], amount: [4, 'number'] },
  ],
  VoteAssetContract: [
    3,
    { ...OWNER, vote_address: [2, { list: 'address' }], support: [3, 'flag'], count: [5, 'short'] },
  ],
  VoteWitnessContract: [
    4,
    {
      ...OWNER,
      votes: [2, { list: { record: { vote_address: [1, 'address'], vote_count: [2, 'number'] } } }],
      support: [3, 'flag'],
    },
  ],
  WitnessCreateContract: [5, { ...OWNER, url: [2, 'text'] }],
  AssetIssueContract: [
    6,
    {
      ...OWNER,
      name: [2, 'text'],
      abbr: [3, 'text'],
      total_supply: [4, 'number'],
      frozen_supply: [5, { list: { record: { frozen_amount: [1, 'number'], frozen_days: [2, 'number'] } } }],
      trx_num: [6, 'short'],
      precision: [7, 'short'],
      num: [8, 'short'],
      start_time: [9, 'number'],
      end_time: [10, 'number'],
      order: [11, 'number'],
      vote_score: [16, 'short'],
      description: [20, 'text'],
      url: [21, 'text'],
      free_asset_net_limit: [22, 'number'],
      public_free_asset_net_limit: [23, 'number'],
      public_free_asset_net_usage: [24, 'number'],
      public_latest_free_net_time: [25, 'number'],
      id: [41, 'text'],
    },
  ],
  WitnessUpdateContract: [8, { ...OWNER, update_url: [12, 'text'] }],
  ParticipateAssetIssueContract: [
    9,
    { ...OWNER, to_address: [2, 'address'], asset_name: [3, 'text'], amount: [4, 'sun'] },
  ],
  AccountUpdateContract: [10, { account_name: [1, 'text'], owner_address: [2, 'address'] }],
  FreezeBalanceContract: [
    11,
    {
      ...OWNER,
      frozen_balance: [2, 'sun'],
      frozen_duration: [3, 'number'],
      resource: [10, RESOURCE],
      receiver_address: [15, 'address'],
    },
  ],
  UnfreezeBalanceContract: [12, { ...OWNER, resource: [10, RESOURCE], receiver_address: [15, 'address'] }],
  WithdrawBalanceContract: [13, OWNER],
  UnfreezeAssetContract: [14, OWNER],
  UpdateAssetContract: [
    15,
    {
      ...OWNER,
      description: [2, 'text'],
      url: [3, 'text'],
      new_limit: [4, 'number'],
      new_public_limit: [5, 'number'],
    },
  ],
  ProposalCreateContract: [
    16,
    { ...OWNER, parameters: [2, { list: { record: { key: [1, 'number'], value: [2, 'number'] } } }] },
  ],
  ProposalApproveContract: [17, { ...OWNER, proposal_id: [2, 'number'], is_add_approval: [3, 'flag'] }],
  ProposalDeleteContract: [18, { ...OWNER, proposal_id: [2, 'number'] }],
  SetAccountIdContract: [19, { account_id: [1, 'text'], owner_address: [2, 'address'] }],
  CreateSmartContract: [
    30,
    { ...OWNER, new_contract: [2, newContract], call_token_value: [3, 'number'], token_id: [4, 'number'] },
  ],
  TriggerSmartContract: [
    31,
    {
      ...CONTRACT,
      call_value: [3, 'sun'],
      data: [4, 'bytes'],
      call_token_value: [5, 'number'],
      token_id: [6, 'number'],
    },
  ],
  UpdateSettingContract: [33, { ...CONTRACT, consume_user_resource_percent: [3, 'number'] }],
  ExchangeCreateContract: [
    41,
    {
      ...OWNER,
      first_token_id: [2, 'text'],
      first_token_balance: [3, 'number'],
      second_token_id: [4, 'text'],
      second_token_balance: [5, 'number'],
    },
  ],
  ExchangeInjectContract: [42, ON_EXCHANGE],
  ExchangeWithdrawContract: [43, ON_EXCHANGE],
  ExchangeTransactionContract: [44, { ...ON_EXCHANGE, expected: [5, 'number'] }],
  UpdateEnergyLimitContract: [45, { ...CONTRACT, origin_energy_limit: [3, 'number'] }],
  AccountPermissionUpdateContract: [
    46,
    { ...OWNER, owner: [2, permission], witness: [3, permission], actives: [4, { list: permission }] },
  ],
  ClearABIContract: [48, CONTRACT],
  UpdateBrokerageContract: [49, { ...OWNER, brokerage: [2, 'short'] }],
  ShieldedTransferContract: [
    51,
    {
      transparent_from_address: [1, 'address'],
      from_amount: [2, 'sun'],
      spend_description: [3, { list: 'bytes' }],
      receive_description: [4, { list: 'bytes' }],
      binding_signature: [5, 'bytes'],
      transparent_to_address: [6, 'address'],
      to_amount: [7, 'sun'],
    },
  ],
  MarketSellAssetContract: [
    52,
    {
      ...OWNER,
      sell_token_id: [2, 'text'],
      sell_token_quantity: [3, 'number'],
      buy_token_id: [4, 'text'],
      buy_token_quantity: [5, 'number'],
    },
  ],
  MarketCancelOrderContract: [53, { ...OWNER, order_id: [2, 'bytes'] }],
  FreezeBalanceV2Contract: [54, { ...OWNER, frozen_balance: [2, 'sun'], resource: [3, RESOURCE] }],
  UnfreezeBalanceV2Contract: [55, { ...OWNER, unfreeze_balance: [2, 'sun'], resource: [3, RESOURCE] }],
  WithdrawExpireUnfreezeContract: [56, OWNER],
  DelegateResourceContract: [
    57,
    {
      ...OWNER,
      resource: [2, RESOURCE],
      balance: [3, 'sun'],
      receiver_address: [4, 'address'],
      lock: [5, 'flag'],
      lock_period: [6, 'number'],
    },
  ],
  UnDelegateResourceContract: [
    58,
    { ...OWNER, resource: [2, RESOURCE], balance: [3, 'sun'], receiver_address: [4, 'address'] },
  ],
  CancelAllUnfreezeV2Contract: [59, OWNER],
} as const satisfies Record<string, readonly [type: number, fields: Fields]>;

export type TronContractName = keyof typeof CONTRACTS;
/**
 * Element 1 of an entry is its record of fields, so `FieldOf<'TransferContract'>` is
 * 'owner_address', 'to_address' or 'amount'. Names inside nested records aren't included.
 */
export type FieldOf<Name extends TronContractName> = keyof (typeof CONTRACTS)[Name][1];
/**
 * The same object under a wider type, not a copy. Code that goes through the contracts sees plain
 * `Fields` here instead of a separate literal type for each entry. The keys are names, so finding
 * a contract by its type number takes a search.
 */
export const TRON_CONTRACTS: Record<TronContractName, readonly [type: number, fields: Fields]> = CONTRACTS;
