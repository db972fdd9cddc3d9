/*
 * Shows one account as a card in the staking carousel, with its name, shortened address, available
 * balance and staked amount. It keeps no state: the values come from `account`, and a tap on the
 * copy button goes back to the caller through `onCopy`. An amount that isn't known is shown as a
 * placeholder and marked as already formatted, so that `CardInfo` doesn't treat it as a number.
 */
import { IconButton } from '@ui/header';
import { Divisory, Row, Text } from '@ui/kit';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import type { StakingAccount } from '@/store/slices/staking';
import { UNKNOWN_AMOUNT } from '@/utils/amounts';
import { shortenString } from '@/utils/texts';
import { CardInfo } from '../shared/CardInfo';
import { CarouselCard } from '../shared/CarouselCard';

interface Props {
  account: StakingAccount;
  /**
   * Passed on to `CardInfo` for both amounts.
   */
  precision: number;
  /** False for the neighbouring cards, which are visible at the edges but can't be used. */
  isCurrent: boolean;
  /**
   * Matters while the stake is unknown, and then just on the current card.
   */
  isLoading: boolean;
  /**
   * Receives the full address, although the card shows a shortened one.
   */
  onCopy: (address: string) => void;
}

/**
 * A neighbouring card is hidden from screen readers, and its copy button is taken out of the tab
 * order, so the focus can't land on a card that is out of use.
 */
export function StakingAccountCard({ account, precision, isCurrent, isLoading, onCopy }: Props) {
  const { name, address, family, balance, isUnread, stakingBalance } = account;
  return (
    <CarouselCard family={family} aria-hidden={!isCurrent}>
      <Row align="center">
        <Text numberOfLines={1} testID="balance-account-name" style={styles.name}>
          {name}
        </Text>
        <IconButton
          name="copy"
          size={20}
          color="balance.card.address"
          padding={10}
          tabIndex={isCurrent ? 0 : -1}
          aria-label={t('settings.addressBook.shared.copy')}
          onPress={() => onCopy(address)}
        />
      </Row>
      <Text font="regular" size="tiny" color="balance.card.address" numberOfLines={1} style={styles.address}>
        {shortenString(address)}
      </Text>
      <Divisory borderColor="staking.carouselCard.divisory" style={styles.divisory} />
      <Row>
        <CardInfo
          label={t('staking.stepOne.available').toUpperCase()}
          value={isUnread ? UNKNOWN_AMOUNT : balance}
          isFormatedValue={isUnread}
          precision={precision}
          testID="staking-available"
        />
        <CardInfo
          label={t('staking.withdraw.staking').toUpperCase()}
          value={stakingBalance ?? '-'}
          // Shows "-" while the stake is unknown. A zero would look like an account that has staked nothing.
          isFormatedValue={stakingBalance === undefined}
          isLoadingInfo={stakingBalance === undefined && isCurrent && isLoading}
          precision={precision}
          testID="staking-staked"
        />
      </Row>
    </CarouselCard>
  );
}

/**
 * The name takes the free width, which keeps the copy button at the right edge. The negative
 * margin pulls the address up towards the name, because the padding of the button makes that row
 * taller than its text.
 */
const styles = StyleSheet.create({
  name: { flex: 1 },
  address: { marginTop: -8 },
  divisory: { marginVertical: 8 },
});
