/**
 * Lists the TRX that the selected account has frozen for itself and for others. The user can unfreeze an entry once its
 * lock time is over.
 */
import { GradientButton } from '@ui/buttons';
import { SyncButton } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { Container, CVIcon, Divisory, Empty, Text, Touchable } from '@ui/kit';
import { RetryErrorBox } from '@ui/sendSummary';
import { Spacing } from '@ui/tokens';
import { useEffect, useSyncExternalStore } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { push, type ScreenProps } from '@/navigation/open';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { useConstant } from '@/platform/useConstant';
import { useAppSelector } from '@/store/store';
import { useClock } from '../shared/useClock';
import { GradientTiles } from './GradientTiles';
import { resourceOptions, type UnfreezeRow, unfreezeBlockedDays } from './resourceChoice';
import { createUnfreeze, rowToUnfreeze, unfreezeRows } from './unfreezeFlow';

export default function UnfreezeScreen({ componentId, goBack }: ScreenProps) {
  const { family, currentAddress } = useAppSelector((state) => state.assetControl);
  const { freeze } = useAppSelector((state) => state.freeze);
  // Must stay the same object across renders, because it holds the list's state and both the
  // subscription and the first load below are tied to it.
  const unfreezing = useConstant(() =>
    createUnfreeze({
      family,
      address: currentAddress ?? '',
      // The payload travels as a prop of the confirmation screen, which reads its rows from it.
      onConfirm: (payload) => push(componentId, 'submitFreeze', { payload }),
    }),
  );
  const list = useSyncExternalStore(unfreezing.subscribe, unfreezing.get);
  useBackKey(goBack);
  // Loads once, when the screen appears. `void` keeps the promise from being returned to React,
  // which expects a cleanup function or nothing.
  useEffect(() => void unfreezing.load(), []);

  // Joins two sources: `list` has what is frozen for others, and the store's `freeze` has what the
  // account froze for itself. A change in either gives new rows.
  const rows = unfreezeRows(list, freeze);
  // The answer depends on the present time as well as on the state, since a lock can end while the
  // screen is open. `next` repeats the same check when the button is pressed.
  const canUnfreeze = useClock(() => rowToUnfreeze(list, freeze) !== undefined);
  const { stage, selectedId } = list;

  // While loading there are no rows and no message. After a failed load the account's own entries,
  // and others from an earlier load, are still listed below the retry box.
  return (
    <Container>
      <NavigationHeader
        title={t('freeze.unfreeze.title')}
        onBack={goBack}
        rightComponent={stage === 'loading' && <SyncButton loading />}
      />
      <View style={styles.tiles}>
        <GradientTiles
          options={resourceOptions('-unfreeze-button')}
          itemSelected={list.resource}
          onItemPress={unfreezing.chooseResource}
        />
      </View>
      <FlatList
        data={rows}
        keyExtractor={({ id }) => id}
        extraData={selectedId}
        contentContainerStyle={styles.list}
        ItemSeparatorComponent={Line}
        ListHeaderComponent={
          stage === 'failed' ? <RetryErrorBox message={t('error.notUpdated')} onPress={unfreezing.load} /> : null
        }
        ListEmptyComponent={
          stage === 'loaded' ? <Empty text={t('freeze.unfreeze.noRecords')} imgWidth={100} imgHeight={100} /> : null
        }
        renderItem={({ item }) => (
          <Item item={item} isSelected={item.id === selectedId} onPress={() => unfreezing.choose(item.id)} />
        )}
      />
      <View style={styles.action}>
        <GradientButton
          text={t('freeze.unFreezeButton')}
          disabled={!canUnfreeze}
          onPress={unfreezing.next}
          testID="unfreeze-button"
        />
      </View>
    </Container>
  );
}

/**
 * Defined outside the screen so that its identity is stable; a component created during render
 * would be remounted each time.
 */
const Line = () => <Divisory borderColor="common.borderColor" />;

function Item({ item, isSelected, onPress }: { item: UnfreezeRow; isSelected: boolean; onPress: () => void }) {
  const { title, subtitle, description, expires } = item;
  // Null means the entry can be selected. For a lock that ends in two days this is "in 2 days",
  // which both disables the entry and is shown in its last line.
  const blockedDays = useClock(() => unfreezeBlockedDays(expires));
  const color = isSelected ? 'common.text' : 'common.quietText';
  return (
    <Touchable
      role="radio"
      aria-checked={isSelected}
      aria-label={`${title}, ${description}`}
      disabled={blockedDays !== null}
      onPress={onPress}
      style={styles.item}
    >
      <CVIcon name="check" size={20} color={isSelected ? 'common.successText' : 'components.unfreeze.disabled'} />
      <View style={styles.texts}>
        <Text font="bold" size="small">
          {title}
        </Text>
        <Text font="bold" size="tiny" color={color}>
          {subtitle}
        </Text>
        <Text size="tiny" color={color}>
          {description}
        </Text>
        {blockedDays && <Text size="tiny">{`${t('freeze.unfreeze.notAvailable')} ${blockedDays}`}</Text>}
      </View>
    </Touchable>
  );
}

/**
 * `flexGrow` stretches the content to at least the height of the list, so the empty message has
 * that space too.
 */
const styles = StyleSheet.create({
  tiles: { paddingTop: Spacing.medium },
  list: { flexGrow: 1, padding: Spacing.medium },
  item: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', paddingVertical: 23 },
  texts: { alignItems: 'flex-end', gap: 4 },
  action: { padding: Spacing.medium },
});
