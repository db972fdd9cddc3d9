/**
 * Explains the exchange's fee tiers: the user's own tier, how to reach the next one, and a table with the fees of all
 * tiers.
 */
import { CVIcon, Divisory, Gradient, Img, Row, Text, Touchable, View } from '@ui/kit';
import { ChipSelector } from '@ui/lists';
import { useTheme } from '@ui/theme';
import { BigNumber } from 'bignumber.js';
import { type ReactNode, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View as ToolkitView } from 'react-native';
import { SWAP_FEE_TOKEN } from '@/config/tokens';
import { t } from '@/i18n/translator';
import { deviceOS } from '@/platform/device';
import { Modal } from '@/platform/navigation/Modal';
import type { VipTier } from '@/services/swap/vipTiers';
import { useAppSelector } from '@/store/store';
import { formatNumber } from '@/utils/amounts';
import { VipTierButton } from './VipTierButton';
import {
  formatRuxHold,
  getAmountToNextVipTier,
  getNextVipTier,
  getPercentageToNextVipTier,
  getVipTierDiscount,
} from './vipProgress';

/**
 * `list` must not be empty in practice, since the next tier is looked up in it; the swap screen
 * renders the modal only when it has tiers.
 */
interface Props {
  list: readonly VipTier[];
  vipTier: VipTier;
  isVisible: boolean;
  onClose: () => void;
}

interface TabProps {
  list: readonly VipTier[];
  vipTier: VipTier;
}

/**
 * The token's abbreviation comes from the configuration, so the texts below follow it if the token
 * changes.
 */
const ZEL = SWAP_FEE_TOKEN.abbr;
const LEFT_TO_RIGHT = { x: 1, y: 0 };

/**
 * Turns a fraction into a percentage with fixed decimals: 0.003 with 2 decimals gives "0.30".
 * BigNumber multiplies in decimal, which avoids results such as 7.000000000000001 for 0.07 times
 * 100.
 */
const percent = (fraction: number, decimals: number) => new BigNumber(fraction).times(100).toFixed(decimals);
const inZel = (amount: number) => formatNumber(amount, true, 2);

/**
 * Returns the distance from the top of the screen at which the panel opens, so that it appears below the badge that
 * opens it. If a status message is shown at the top of the app, the badge is further down.
 */
const getModalMarginTop = (statusActive: boolean) => (deviceOS === 'ios' ? 100 : 55) + (statusActive ? 35 : 0);

/**
 * The chosen tab is kept here, and the swap screen leaves this component mounted while the panel
 * is hidden. A reopened panel therefore shows the tab that was last used.
 */
export function VipTierModal({ list, vipTier, isVisible, onClose }: Props) {
  const [tab, setTab] = useState<'CURRENT_TIER' | 'REDUCE_FEES'>('CURRENT_TIER');
  // `Boolean` turns a missing flag into false. On iOS the panel starts at 100 without the status
  // message and at 135 with it.
  const isStatusActive = useAppSelector((state) => Boolean(state.globals.remoteConfig.isSystemStatusActive));
  const { vipTierArrow, vipTierBackground } = useTheme().swap;
  const title = `${t('swap.vipTier.tradingLevel').trim()} ${vipTier.tier.toUpperCase()}`;
  // The backdrop comes before the panel and fills the window, so it lies beneath. A press beside
  // the panel closes it, while a press on the panel doesn't reach the backdrop. The backdrop, the
  // cross and the system's close request all end in `onClose`, and the parent must then set
  // `isVisible` to false.
  return (
    <Modal aria-label={title} visible={isVisible} transparent animationType="fade" onRequestClose={onClose}>
      <ToolkitView style={[styles.window, { paddingTop: getModalMarginTop(isStatusActive) }]}>
        <Pressable aria-label={t('swap.memoInfoAlert.button')} onPress={onClose} style={styles.backdrop} />
        <ToolkitView style={[styles.panel, { backgroundColor: vipTierBackground }]}>
          <ToolkitView style={[styles.arrow, { borderBottomColor: vipTierArrow }]} />
          <Row align="center" justify="space-between" style={styles.title}>
            <Text role="heading" size="smaller">
              {title}
            </Text>
            <Touchable aria-label={t('swap.memoInfoAlert.button')} hitSlop={15} onPress={onClose} testID="vip-close">
              <CVIcon name="close" size={15} color="swap.vipTierCloseButton" />
            </Touchable>
          </Row>
          <Divisory borderColor="swap.vipTierDivisory" />
          <ToolkitView style={styles.tabs}>
            <ChipSelector
              items={[
                { label: t('swap.vipTier.currentTier'), value: 'CURRENT_TIER' },
                { label: t('swap.vipTier.reduceFees'), value: 'REDUCE_FEES' },
              ]}
              selected={tab}
              onPress={setTab}
              unselectedColor="swap.vipTierSecondaryText"
              background="swap.vipTierBackground"
              colors={[vipTierBackground, vipTierBackground]}
            />
          </ToolkitView>
          <ScrollView contentContainerStyle={styles.content}>
            {tab === 'CURRENT_TIER' ? (
              <CurrentTier list={list} vipTier={vipTier} />
            ) : (
              <ReduceFees list={list} vipTier={vipTier} />
            )}
          </ScrollView>
        </ToolkitView>
      </ToolkitView>
    </Modal>
  );
}

const Quiet = ({ children }: { children: ReactNode }) => (
  <Text size="xsmall" lineHeight={18} color="swap.vipTierSecondaryText">
    {children}
  </Text>
);

/**
 * Shows the fee first, then either congratulations or the way to the next tier, depending on
 * whether there is a higher one.
 */
function CurrentTier({ list, vipTier }: TabProps) {
  const { zelVip } = useTheme().images;
  // The test `next === vipTier` below compares identity, so `getNextVipTier` has to return the
  // very object it was given when there is no higher tier. A copy with equal fields would bring up
  // the upgrade block instead.
  const next = getNextVipTier(vipTier, list);
  // A missing `balance` is shown as 0. It stands before the slash and the next tier's `zelMin`
  // after it, so a balance of 1200 towards 5000 reads as the part already held and the amount
  // required.
  return (
    <>
      <Text size="xlarge" font="light">
        {`${percent(vipTier.fee, 2)}%`}
      </Text>
      <Quiet>{t('swap.vipTier.discountUsingRux', { amount: getVipTierDiscount(vipTier) })}</Quiet>
      <Divisory borderColor="swap.vipTierDivisory" />
      {next === vipTier ? (
        <View align="center" style={styles.block}>
          <Text>{t('swap.vipTier.congratulations')}</Text>
          <Quiet>{t('swap.vipTier.highestLevel', { vip: vipTier.tier })}</Quiet>
          <Img source={zelVip} contentFit="contain" width={65} height={70} />
        </View>
      ) : (
        <View style={styles.block}>
          <Text size="smaller">{`${t('swap.vipTier.toUpgradeTo')} ${next.tier}`}</Text>
          <Row align="baseline" style={styles.wrap}>
            <Text size="average">{inZel(vipTier.balance ?? 0)}</Text>
            <Text size="xsmall" color="swap.vipTierSecondaryText">
              {`/${inZel(next.zelMin)} ${ZEL}`}
            </Text>
          </Row>
          <Quiet>
            {t('swap.vipTier.amountToPayLessFee', { amount: inZel(getAmountToNextVipTier(vipTier, list)), asset: ZEL })}
          </Quiet>
          <VipTierProgressBar
            percentage={getPercentageToNextVipTier(vipTier)}
            labelInit={vipTier.tier}
            labelEnd={next.tier}
          />
        </View>
      )}
      <Divisory borderColor="swap.vipTierDivisory" />
      <Row style={styles.notice}>
        <CVIcon name="info-ballon" size={24} color="common.quietText" />
        <Text size="tiny" lineHeight={16} color="common.quietText" style={styles.grow}>
          {t('swap.vipTier.vipModalAlert')}
        </Text>
      </Row>
    </>
  );
}

interface BarProps {
  /**
   * A number from 0 to 100, not a fraction: 50 fills half of the bar.
   */
  percentage: number;
  labelInit: string;
  labelEnd: string;
}

/**
 * The filled part reuses the `track` style, so its height and rounding match the bar, and then
 * sets its own width. The width is capped, so 130 gives "100%" and the fill can't stick out. Only
 * the upper end is limited here.
 */
const VipTierProgressBar = ({ percentage, labelInit, labelEnd }: BarProps) => (
  <>
    <View background="swap.vipTierProgressBarBg" style={styles.track}>
      <Gradient
        colors={['#ff4465', '#ffc837']}
        end={LEFT_TO_RIGHT}
        style={[styles.track, { width: `${Math.min(percentage, 100)}%` }]}
      />
    </View>
    <Row justify="space-between">
      <Quiet>{labelInit}</Quiet>
      <Quiet>{labelEnd}</Quiet>
    </Row>
  </>
);

/**
 * Shows just one bound. A tier with `zelMin` 5000 and `zelMax` 10000 reads "≥" and its minimum. A
 * tier with `zelMin` 0 and `zelMax` 5000 reads "<" and its maximum, because "≥ 0" would say
 * nothing. If both are 0, the minimum is shown, since "< 0" could never hold.
 */
const hold = ({ zelMin, zelMax }: VipTier) =>
  zelMin || !zelMax ? `≥ ${formatRuxHold(zelMin, 0)} ${ZEL}` : `< ${formatRuxHold(zelMax, 0)} ${ZEL}`;

/**
 * The table has one row for each tier in `list`, in the order of the list; nothing is sorted here.
 */
function ReduceFees({ list, vipTier }: TabProps) {
  const { vipTierTableDivisory, vipTierTableHeaderDivisory } = useTheme().swap;
  // Compares names without regard to case, so "VIP1" and "vip1" are the same tier. The matching
  // row shows the badge, built from the user's own `vipTier` and not from the row.
  const isOwn = ({ tier }: VipTier) => tier.toLowerCase() === vipTier.tier.toLowerCase();
  // The order must match `columns`, which is read by the same index. `as const` keeps the exact
  // words, so the translation keys built from them remain checkable by type.
  const headings = ['tier', 'RuxHold', 'fee', 'feeinRux'] as const;
  // `tier` is the key of a row, so names must be unique in the list. The discounted fee has 4
  // decimals because it can be finer: 0.00075 gives "0.0750", where 2 decimals would round the
  // last digit away.
  return (
    <>
      <Text size="xsmall" lineHeight={18} color="swap.vipTierReduceFeesText">
        {t('swap.vipTier.minimizeFee')}
      </Text>
      <Text role="heading" size="smaller">
        {t('swap.vipTier.swapFeeTable')}
      </Text>
      <Quiet>{t('swap.vipTier.feeDiscount', { amount: getVipTierDiscount(vipTier) })}</Quiet>
      <Gradient colors="swap.vipTierTableBg" style={styles.table}>
        <Row style={[styles.row, { borderBottomColor: vipTierTableHeaderDivisory }]}>
          {headings.map((heading, column) => (
            <Text key={heading} size="tiny" color="swap.vipTierSecondaryText" style={columns[column]}>
              {t(`swap.vipTier.${heading}`)}
            </Text>
          ))}
        </Row>
        {list.map((row) => (
          <Row key={row.tier} align="center" style={[styles.row, { borderBottomColor: vipTierTableDivisory }]}>
            <ToolkitView style={columns[0]}>
              {isOwn(row) ? (
                <VipTierButton vipTier={vipTier} width={40} height={15} disabled />
              ) : (
                <Text size="tiny">{row.tier}</Text>
              )}
            </ToolkitView>
            <ToolkitView style={columns[1]}>
              <Text size="tiny">{hold(row)}</Text>
              {row.cvltHolder && (
                <Text size="mediumTiny" lineHeight={14} color="swap.vipTierSecondaryText">
                  {t('swap.forHolders')}
                </Text>
              )}
            </ToolkitView>
            <Text size="tiny" style={columns[2]}>{`${percent(row.fee, 2)} %`}</Text>
            <Text size="tiny" style={columns[3]}>{`${percent(row.feeWithDiscount, 4)} %`}</Text>
          </Row>
        ))}
      </Gradient>
    </>
  );
}

/**
 * Shares of the row's width, used by the heading and the rows alike so that the cells line up.
 * They add up to 5.3, so the second column gets 1.9 of 5.3, about 36 percent of the space left
 * after the gaps.
 */
const columns = [{ flex: 1 }, { flex: 1.9 }, { flex: 1.1 }, { flex: 1.3 }];

/**
 * `arrow` is a box without content whose borders form a triangle, 20 wide and 10 high: the sides
 * are transparent and the bottom gets its colour from the theme. `top: -10` places it right on the
 * panel's upper edge. `maxHeight` in `panel` keeps a long table within the window, where it
 * scrolls.
 */
const styles = StyleSheet.create({
  window: { flex: 1, paddingHorizontal: 12 },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0, 0, 0, 0.4)' },
  panel: { maxHeight: '90%', borderRadius: 8, boxShadow: '0 4px 16px rgba(0, 0, 0, 0.35)' },
  arrow: {
    position: 'absolute',
    top: -10,
    right: 15,
    borderLeftWidth: 10,
    borderRightWidth: 10,
    borderBottomWidth: 10,
    borderLeftColor: 'transparent',
    borderRightColor: 'transparent',
  },
  title: { padding: 16 },
  tabs: { alignItems: 'center', paddingVertical: 14 },
  content: { paddingHorizontal: 16, paddingBottom: 16, gap: 12 },
  block: { gap: 8 },
  wrap: { flexWrap: 'wrap' },
  notice: { gap: 12 },
  grow: { flex: 1 },
  track: { height: 10, borderRadius: 50 },
  table: { borderRadius: 8, paddingHorizontal: 12, paddingVertical: 4 },
  row: { paddingVertical: 8, borderBottomWidth: 1, gap: 4 },
});
