/** Builds the rows that show a transaction's fields. */
import { BigNumber } from 'bignumber.js';
import type { ReactNode } from 'react';
import { ONE_TRX } from '@/config/constants';
import { t } from '@/i18n/translator';
import { ApiClient } from '@/services/api/ApiClient';
import type { TransactionDetails } from '@/services/api/tronTransaction';
import { DataRow, DetailRow } from './rows';
import { labelOf } from './texts';

export interface Candidate {
  voteAddress: string;
  voteCount: number;
  name: string;
}

/**
 * Contract types whose amounts need a conversion of their own before they are shown.
 */
const TRANSFER = 1;
const TOKEN_TRANSFER = 2;
const PARTICIPATION = 9;
const FREEZE = 11;
const REWARDS = 'Rewards Withdraw';

const ADDRESSES = ['ownerAddress', 'toAddress', 'from', 'to'];
const AMOUNTS = ['amount', 'frozenBalance'];

/**
 * `toFixed` avoids exponents: 1 with a precision of 8 gives "0.00000001" and not "1e-8".
 */
const scaled = (amount: BigNumber.Value, precision: number) => new BigNumber(amount).shiftedBy(-precision).toFixed();

export default function buildContractRows(
  { contractType: type, ...details }: TransactionDetails,
  tokenAmount: number,
  tokenPrecision: number,
  votedCandidates: readonly Candidate[],
): ReactNode[] {
  // The rows show this value, while `type` keeps the number for the comparisons below.
  const contractType = ApiClient.getContractType({ contractType: type });

  // A participation ignores the field's own value and shows the tokens bought. Transfers and
  // freezes are converted to TRX, and a token transfer uses the token's precision, so 2500 with a
  // precision of 2 becomes "25". Other types show the value unchanged.
  function shownAmount(value: unknown) {
    if (type === PARTICIPATION) return scaled(tokenAmount, tokenPrecision);
    if (type === TRANSFER || type === FREEZE) return new BigNumber(Number(value)).div(ONE_TRX).toFixed();
    return type === TOKEN_TRANSFER ? scaled(Number(value), tokenPrecision) : String(value);
  }

  // Returns one row, several, or an empty list for fields that are left out; `flatMap` below joins
  // them. The votes come from the candidates with names, not from the field's value.
  function rowsOf(name: string, value: unknown): ReactNode {
    if (name === 'hash' || name === 'time') return [];
    if (name === 'votesList') return voteRows(votedCandidates);
    if (name === 'data') return <DataRow key={name} data={String(value)} />;
    const text = typeof value === 'object' ? JSON.stringify(value) : String(value);
    if (AMOUNTS.includes(name)) return <DetailRow key={name} title={labelOf(name)} text={shownAmount(value)} />;
    if (ADDRESSES.includes(name)) return <DetailRow key={name} title={labelOf(name)} text={text} isAddress />;
    if (name.toUpperCase() === 'RECEIVERADDRESS') {
      return <DetailRow key={name} title={labelOf('toAddress')} text={text} textSize="tiny" />;
    }
    const row = <DetailRow key={name} title={labelOf(name)} text={value === REWARDS ? labelOf(REWARDS) : text} />;
    // The transaction doesn't contain the amount of the rewards, so a row with the caller's amount
    // is put before this one.
    return value === REWARDS ? [<DetailRow key="AMOUNT" title={labelOf('amount')} text={tokenAmount} />, row] : row;
  }

  return [
    ...Object.entries({ contractType, ...details }).flatMap(([name, value]) => rowsOf(name, value)),
    type === TRANSFER && <DetailRow key="TOKEN" title="TOKEN" text="TRX" />,
  ];
}

function voteRows(candidates: readonly Candidate[]): ReactNode[] {
  // `Number` makes sure that counts are added even if they arrive as text: "3" and "4" give 7, not
  // "034".
  const total = candidates.reduce((sum, { voteCount }) => sum + Number(voteCount), 0);
  return [
    ...candidates.map(({ voteAddress, voteCount, name }) => (
      <DetailRow
        key={`candidate_${voteAddress}`}
        title={`${labelOf(t('submitTransaction.votesOn'))} ${name}`}
        text={voteCount}
      />
    )),
    <DetailRow key="totalVotes" title={labelOf(t('submitTransaction.totalVotes'))} text={total || candidates.length} />,
  ];
}
