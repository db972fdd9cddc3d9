/** Options with which an account chooser can be opened. */
import type { CoinId } from '@wallet-sdk/coins';

export interface SelectAccountsOptions {
  /** Chain whose accounts are listed at first. Defaults to the chain that is selected in the wallet. */
  allowedFamily?: CoinId;
  /**
   * Asset whose balances are shown at first. With `isBrowser`, only used if the wallet's browser doesn't support the
   * selected coin.
   */
  assetId?: string;
  /** Shows a row of coins, so that the user can choose another one. */
  canShowSelectFamilyList?: boolean;
  /** Makes the search find coins instead of accounts. */
  hasTokenList?: boolean;
  onSubmit?: (address: string) => void;
  /** Called when the user goes back without choosing. Only `SelectAccountsPay` calls this function. */
  onCancel?: () => void;
  /** Called when the screen has opened. */
  onOpen?: () => void;
  /** Lists the accounts of `item`'s chain with their balances of `assetId`, regardless of the wallet's selection. */
  isSwap?: boolean;
  item?: { family: CoinId };
  /** Offers only the coins for which the wallet's browser can sign transactions. */
  isBrowser?: boolean;
  /** Hides watch-only accounts, which can't sign anything. */
  hideWatchMode?: boolean;
  canGoBack?: boolean;
  /** Address of the account that is marked in the list. Defaults to the wallet's current account. */
  currentAddress?: string;
}
