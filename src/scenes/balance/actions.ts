/** The buttons of the balance screen, such as "Send" and "Receive". */
import type { IconName } from '@ui/icons/CVIcon';
import type { TextKey } from '@/i18n/translator';

/** All buttons, in the order in which the balance screen shows them. */
const TILES = [
  { action: 'send', icon: 'send', text: 'balance.navigation.send', testID: 'balance-send-button' },
  { action: 'receive', icon: 'receive', text: 'balance.navigation.receive', testID: 'balance-receive-button' },
  { action: 'staking', icon: 'staking', text: 'balance.navigation.staking', testID: 'balance-staking-button' },
  { action: 'freeze', icon: 'freeze', text: 'balance.navigation.freeze', testID: 'balance-freeze-button' },
  { action: 'votes', icon: 'votes', text: 'balance.navigation.votes', testID: 'balance-votes-button' },
  { action: 'scan', icon: 'pay', text: 'balance.navigation.scan', testID: 'balance-scan-button' },
  { action: 'request', icon: 'request-2', text: 'balance.navigation.request', testID: 'balance-request-button' },
  { action: 'buyCrypto', icon: 'buy', text: 'balance.navigation.buyCrypto', testID: 'balance-buy-button' },
] as const satisfies readonly { action: string; icon: IconName; text: TextKey; testID: string }[];

export type TileAction = (typeof TILES)[number]['action'];

/** Says for each button whether it is shown for an asset. `DEFAULTS` applies to buttons that aren't set here. */
export type TileFlags = Partial<Record<TileAction, boolean>>;

const DEFAULTS: TileFlags = { send: true, receive: true, scan: true, request: true };

export const shownTiles = (flags: TileFlags) => TILES.filter(({ action }) => ({ ...DEFAULTS, ...flags })[action]);
