/*
 * Shows the chains from the store as a horizontal row of tiles and reports a pressed one through
 * `onSelect`. The component keeps no selection of its own: the parent passes the chosen chain back
 * in as `family`, which marks the tile and scrolls the row to it. With `allowedFamily`, the row
 * shrinks to the assets of that chain.
 */
import { type CoinId, tickerOf } from '@wallet-sdk/coins';
import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { isMotionReduced } from '@/platform/motion';
import { useAppSelector } from '@/store/store';
import { Item } from './tokenTiles';

interface Props {
  /**
   * The selected chain. Ignored if `allowedFamily` is set.
   */
  family: CoinId;
  /** If set, the user can only choose this chain. */
  allowedFamily?: CoinId;
  onSelect: (family: CoinId) => void;
}

/**
 * Width of a tile. The scroll position is calculated from this and `GAP`, not measured, so both
 * must match what is really drawn.
 */
const TILE = 60;
const GAP = 16;

/** Row of tiles for choosing a chain. */
export function FamilyChooser({ allowedFamily, family: wanted, onSelect }: Props) {
  const family = allowedFamily ?? wanted;
  const all = useAppSelector((state) => state.assetControl.familyAssets);
  const familyAssets = allowedFamily ? all.filter((asset) => asset.family === allowedFamily) : all;
  const list = useRef<ScrollView>(null);
  // -1 if the chain isn't in the list; the row then scrolls to its start. For index 5, the offset
  // is (5 - 2) * (60 + 16) = 228, which puts the tile with index 3 at the left, after the padding
  // of 16.
  const chosen = familyAssets.findIndex((asset) => asset.family === family);
  // Scrolls to the selected tile, and keeps the two tiles before it visible.
  useEffect(
    () => list.current?.scrollTo({ x: Math.max(0, chosen - 2) * (TILE + GAP), animated: !isMotionReduced() }),
    [chosen],
  );

  return (
    <ScrollView
      ref={list}
      horizontal
      role="radiogroup"
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="always"
      keyboardDismissMode="on-drag"
      style={styles.list}
      contentContainerStyle={styles.tiles}
    >
      {familyAssets.map((asset, index) => (
        <Item
          key={asset.id}
          name={tickerOf(asset.family) ?? asset.abbr}
          assetId={asset.id}
          icon={asset.icon}
          selected={asset.family === family}
          testID={`add-account-family-${index}`}
          onPress={() => onSelect(asset.family)}
        />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 0 },
  tiles: { gap: GAP, paddingHorizontal: 16 },
});
