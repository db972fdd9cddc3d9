/*
 * Draws a token's icon and, on request, passes along the icon of its chain, which it looks up in
 * the store.
 */
import { TokenImage } from '@ui/kit';
import { COIN, type CoinId } from '@wallet-sdk/coins';
import type { ComponentProps } from 'react';
import { useAppSelector } from '@/store/store';

interface Props {
  source: ComponentProps<typeof TokenImage>['source'];
  /** The token's chain. */
  family?: CoinId;
  /** Shows the chain's icon over a corner of the token's icon. */
  showFamily?: boolean;
  size?: number;
}

export function TokenAvatar({ source, family = COIN.TRX, showFamily = false, size = 48 }: Props) {
  const familyAssets = useAppSelector((state) => state.assetControl.familyAssets);
  // If the chain isn't found or has no icon, `sourceFamily` stays undefined and the token's icon
  // is passed alone.
  const icon = showFamily && familyAssets.find((asset) => asset.family === family)?.icon;
  return <TokenImage source={source} sourceFamily={icon ? { uri: icon } : undefined} width={size} height={size} />;
}
