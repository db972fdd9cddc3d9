import { type AccountType, COIN, type CoinId } from '@wallet-sdk/coins';
import type { ReactNode } from 'react';

/**
 * Returns whether an account may use a feature. `modesEnabled` and `familiesEnabled` are the account types and chains
 * that may use it. `mode` and `family` are the type and chain of the account.
 */
export function isPermitted(
  modesEnabled: readonly AccountType[],
  mode: number | null | undefined,
  familiesEnabled: readonly CoinId[] = [COIN.TRX],
  family: CoinId = COIN.TRX,
): boolean {
  // `mode` can't be checked with `!mode`, because the value of MNEMONIC is 0.
  if (mode === undefined || mode === null || !modesEnabled) throw new Error('mode parameter is required');
  return (modesEnabled as readonly number[]).includes(mode) && familiesEnabled.includes(family);
}

interface Props {
  modesEnabled: readonly AccountType[];
  mode: number | null;
  familesEnabled?: readonly CoinId[];
  family?: CoinId;
  /** Renders a replacement for `children` if the account may not use the feature. */
  noAccess?: () => ReactNode;
  children: ReactNode;
}

export const PermissionGate = ({ modesEnabled, mode, familesEnabled, family, noAccess, children }: Props) =>
  isPermitted(modesEnabled, mode, familesEnabled, family) ? children : (noAccess?.() ?? null);
