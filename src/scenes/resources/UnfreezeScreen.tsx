/** What the selected account has frozen for itself and for others, to unfreeze one of it when its time is over. */
import { GradientButton } from '@ui/buttons';
import { SyncButton } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { Container, CVIcon, Divisory, Empty, Text, Touchable } from '@ui/kit';
import { RetryErrorBox } from '@ui/sendSummary';
import { Spacing } from '@ui/tokens';
import { OPERATION, RESOURCE } from '@wallet-sdk/coins';
import { useEffect, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { push, type ScreenProps } from '@/navigation/open';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { ApiClient, type DelegatedFreeze } from '@/services/api/ApiClient';
import { useAppSelector } from '@/store/store';
import { type FreezePayload, timeOfNow } from '../shared/tronOperation';
import { GradientTiles } from './GradientTiles';
import {
  ownFreeze,
  parseUnfreezeListItem,
  type ResourceName,
  resourceOptions,
  type UnfreezeRow,
} from './resourceChoice';

export default function UnfreezeScreen({ componentId, goBack }: ScreenProps) {
  const { family, currentAddress } = useAppSelector((state) => state.assetControl);
  const { freeze } = useAppSelector((state) => state.freeze);
  const address = currentAddress ?? '';
  const [delegated, setDelegated] = useState<readonly DelegatedFreeze[]>([]);
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  const [resourceSelected, setResourceSelected] = useState<ResourceName>('BANDWIDTH');
  const [selectedId, setSelectedId] = useState<string | null>(null);
  useBackKey(goBack);

  async function load() {
    setState('loading');
    setSelectedId(null);
    try {
      setDelegated((await ApiClient.listFreezedTransactions(address)).delegatedTo);
      setState('loaded');
    } catch {
      setState('failed');
    }
  }
  useEffect(() => {
    load();
  }, []);

  const isLoading = state === 'loading';
  const records = [...delegated, ownFreeze(address, freeze)];
  const rows = isLoading
    ? []
    : records.flatMap((record, index) => parseUnfreezeListItem(record, resourceSelected, String(index)));
  const selected = rows.find(({ id }) => id === selectedId);

  function chooseResource(resource: ResourceName) {
    setResourceSelected(resource);
    setSelectedId(null);
  }

  function submit({ value, to }: UnfreezeRow) {
    const payload: FreezePayload = {
      family,
      address,
      amount: value,
      type: OPERATION.UNFREEZE,
      resource: RESOURCE[resourceSelected],
      time: timeOfNow(),
      delegateTo: to === address ? null : to,
    };
    push(componentId, 'submitFreeze', { payload });
  }

  return (
    <Container>
      <NavigationHeader
        title={t('freeze.unfreeze.title')}
        onBack={goBack}
        rightComponent={isLoading && <SyncButton loading />}
      />
      <GradientTiles
        options={resourceOptions('-unfreeze-button')}
        itemSelected={resourceSelected}
        onItemPress={chooseResource}
      />
      <FlatList
        data={rows}
        keyExtractor={({ id }) => id}
        extraData={selectedId}
        contentContainerStyle={styles.list}
        ItemSeparatorComponent={Line}
        ListHeaderComponent={
          state === 'failed' ? <RetryErrorBox message={t('error.notUpdated')} onPress={load} /> : null
        }
        ListEmptyComponent={state === 'loaded' ? <Empty text={t('freeze.unfreeze.noRecords')} /> : null}
        renderItem={({ item }) => (
          <Item
            item={item}
            isSelected={item === selected}
            onPress={() => setSelectedId(item === selected ? null : item.id)}
          />
        )}
      />
      <View style={styles.action}>
        <GradientButton
          text={t('freeze.unFreezeButton')}
          disabled={!selected}
          onPress={selected && (() => submit(selected))}
          testID="unfreeze-button"
        />
      </View>
    </Container>
  );
}

const Line = () => <Divisory borderColor="common.borderColor" />;

function Item({ item, isSelected, onPress }: { item: UnfreezeRow; isSelected: boolean; onPress: () => void }) {
  const { title, subtitle, description, unfreezeBlockedDays } = item;
  const color = isSelected ? 'common.text' : 'common.quietText';
  return (
    <Touchable
      role="radio"
      aria-checked={isSelected}
      aria-label={`${title}, ${description}`}
      disabled={unfreezeBlockedDays !== null}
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
        {unfreezeBlockedDays && (
          <Text size="tiny">{`${t('freeze.unfreeze.notAvailable')} ${unfreezeBlockedDays}`}</Text>
        )}
      </View>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 1, padding: Spacing.medium },
  item: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', paddingVertical: 23 },
  texts: { alignItems: 'flex-end', gap: 4 },
  action: { padding: Spacing.medium },
});
