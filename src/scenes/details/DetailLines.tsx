/** Lists everything that is known about a transaction: hash, time, addresses, fees, votes, contract calls and swap. */

import { IconButton } from '@ui/header';
import { CVIcon, Row, Text, Touchable } from '@ui/kit';
import { formatDate } from '@ui/lists';
import { ItemWrapper } from '@ui/sendSummary';
import type { CoinId } from '@wallet-sdk/coins';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import { parseResourceType, type TransactionDetail } from '@/services/chains/transactionWords';
import type { FeeTexts } from '@/services/chains/types';
import { shortenString } from '@/utils/texts';
import { CoinControllers } from '@/wallet/accounts/balanceControllers';
import { AddressRow } from './AddressRow';
import { SmartContractSection } from './SmartContractSection';
import { copy, Line, SectionDetail } from './sections';

interface Props {
  detail: TransactionDetail;
  family: CoinId;
  /**
   * Passed to both address rows, which call it with their first entry unless that is an alias.
   */
  onAddressPress: (address: string) => void;
  /**
   * Receives the complete explorer URL, not the hash.
   */
  openLink: (url: string) => void;
}

/**
 * Builds the rows from top to bottom and leaves out optional ones that have no data. Sections with
 * a list test `length > 0` rather than `length`, because a bare 0 would be rendered as text, which
 * React Native doesn't allow outside a text component.
 */
export function DetailLines({ detail, family, onAddressPress, openLink }: Props) {
  // `nonce` is compared with null further down because 0 is a valid nonce, which a plain truth
  // test would hide.
  const { id, swap, confirmed, nonce, freezeType, votes, smartContract } = detail;
  // Drops fees whose text is null or empty; if none is left, the whole section disappears.
  // `Object.entries` widens the names to `string`, so the cast restores them for the translation
  // keys built from them.
  const fees = (Object.entries(detail.fees) as [keyof FeeTexts, string | null][]).filter(([, text]) => text);
  const party = { confirmed, onPress: onAddressPress };
  // Without a swap, `swap?.broadcastId` is undefined and can't equal the id, so ordinary
  // transactions get the row with the hash. A swap does too, once `id` differs from its
  // `broadcastId`. Each vote adds two lines, so three votes show "(3)" in the title and six lines
  // below it.
  return (
    <>
      {swap?.broadcastId === id ? (
        // The transaction of a swap may not have a hash yet. Its `id` is then the id of the swap, which must not be
        // shown as a hash.
        <ItemWrapper label={t('transactionDetail.hash')} value="-" />
      ) : (
        <HashRow hash={id} family={family} openLink={openLink} />
      )}
      <Line label={t('transactionDetail.time')} value={formatDate(detail.timestamp)} />
      <Line label={t('transactionDetail.block')} value={detail.block} />
      {detail.memoCode ? <Line label={t('send.step2.memo')} value={detail.memoCode} /> : null}
      {nonce !== null && <Line label="Nonce" value={nonce} />}
      {freezeType && <Line label={t('transactionDetail.resourceType')} value={parseResourceType(freezeType)} />}
      <AddressRow side="to" entries={detail.to} {...party} />
      <AddressRow side="from" entries={detail.from} {...party} />

      {fees.length > 0 && (
        <SectionDetail title={t('transactionDetail.networkFee')}>
          {fees.map(([name, text]) => (
            <Line key={name} label={t(`transactionDetail.${name}`)} value={text} />
          ))}
        </SectionDetail>
      )}
      {votes.length > 0 && (
        <SectionDetail title={t('transactionDetail.distributionVotes')} details={`(${votes.length})`}>
          {votes.flatMap(({ voteAddress, voteCount }) => [
            <Line key={voteAddress} label={t('transactionDetail.votedAddress')} value={voteAddress} />,
            <Line key={`${voteAddress}-count`} label={t('transactionDetail.amountVote')} value={voteCount} />,
          ])}
        </SectionDetail>
      )}
      {smartContract && (
        <SmartContractSection smartContract={smartContract} contractAddress={detail.contractAddress} family={family} />
      )}
      {swap && (
        <SectionDetail title={t('transactionDetail.swap')}>
          <ItemWrapper label={t('transactions.swapKeypair')}>
            <Row align="center" style={styles.row}>
              <Text size="xsmall">{swap.base.toUpperCase()}</Text>
              <CVIcon name="arrow-right" size={12} color="transactionDetails.itemIcon" />
              <Text size="xsmall">{swap.quote.toUpperCase()}</Text>
            </Row>
          </ItemWrapper>
          <Line label={t('transactionDetail.swapId')} value={swap.broadcastId} text={swap.broadcastId || '-'} />
        </SectionDetail>
      )}
    </>
  );
}

interface HashProps {
  /**
   * Must be a real transaction hash, as it becomes part of a link. The caller therefore shows "-"
   * instead of this row while the id is still that of a swap.
   */
  hash: string;
  family: CoinId;
  openLink: (url: string) => void;
}

/** Row with the transaction's hash, which links to the transaction in the chain's block explorer. */
function HashRow({ hash, family, openLink }: HashProps) {
  // The hash is appended without a separator, so `explorerUrl` has to end exactly where the hash
  // begins.
  const link = CoinControllers.Coin(family).explorerUrl + hash;
  // Only the visible text is shortened. Tapping it opens the link with the full hash, and the copy
  // button puts that same link on the clipboard, not the bare hash.
  return (
    <ItemWrapper label={t('transactionDetail.hash')}>
      <Row align="center" style={styles.row}>
        <Touchable role="link" hitSlop={{ top: 16, bottom: 16 }} onPress={() => openLink(link)}>
          <Text size="xsmall" numberOfLines={1} style={styles.link}>
            {shortenString(hash)}
          </Text>
        </Touchable>
        <IconButton
          name="copy"
          size={20}
          color="transactionDetails.itemIcon"
          hitSlop={12}
          aria-label={t('settings.addressBook.shared.copy')}
          onPress={() => copy(link, t('transactionDetail.explorerUrl'))}
        />
      </Row>
    </ItemWrapper>
  );
}

/**
 * The gap of 12 equals the `hitSlop` of the copy button, so its enlarged touch area ends where the
 * link begins. The link itself is enlarged only upwards and downwards. With a smaller gap, the two
 * areas would overlap.
 */
const styles = StyleSheet.create({
  row: { gap: 12 },
  link: { textDecorationLine: 'underline' },
});
