/** Options with which an account picker can be opened. */
import type { CoinId } from '@wallet-sdk/coins';

export interface SelectAccountsOptions {
  /** Chain whose accounts are shown initially. Defaults to the chain that is selected in the wallet. */
  allowedFamily?: CoinId;
  /**
   * Asset whose balances are shown initially. With `isBrowser`, the coin that is selected in the wallet is shown
   * instead. `assetId` is then only used if the browser doesn't support that coin.
   */
  assetId?: string;
  /** If true, a row of coins is shown, so that the user can choose another coin. */
  canShowSelectFamilyList?: boolean;
  /** If true, the search field finds coins instead of accounts. */
  hasTokenList?: boolean;
  onSubmit?: (address: string) => void;
  /** Called when the user goes back without choosing. Only `SelectAccountsPay` calls this function. */
  onCancel?: () => void;
  /** Called when the screen has opened. */
  onOpen?: () => void;
  /**
   * If true, the accounts on `item`'s chain are shown with their balances of `assetId`. The chain and asset that are
   * selected in the wallet are then ignored.
   */
  isSwap?: boolean;
  item?: { family: CoinId };
  /** If true, the user can only choose coins for which the wallet's browser can sign transactions. */
  isBrowser?: boolean;
  /** If true, watch-only accounts are hidden, because they can't sign anything. */
  hideWatchMode?: boolean;
  canGoBack?: boolean;
  /** Address of the account that is marked in the list. Defaults to the wallet's current account. */
  currentAddress?: string;
}
