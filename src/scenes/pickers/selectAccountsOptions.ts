/** What whoever opens an account chooser can ask of it. */
import type { CoinId } from '@wallet-sdk/coins';

export interface SelectAccountsOptions {
  /** The chain whose accounts are listed at first; else that of the wallet's selection. */
  allowedFamily?: CoinId;
  /** The asset whose balances are shown at first; in the browser, when the wallet's selection is of no use there. */
  assetId?: string;
  /** Lets the user choose another coin. */
  canShowSelectFamilyList?: boolean;
  /** The search looks for coins instead of accounts. */
  hasTokenList?: boolean;
  onSubmit?: (address: string) => void;
  /** The user went back; only `SelectAccountsPay` tells. */
  onCancel?: () => void;
  /** The screen is there. */
  onOpen?: () => void;
  /** Lists the accounts of `item`'s chain with their balances of `assetId`, whatever is selected. */
  isSwap?: boolean;
  item?: { family: CoinId };
  /** Offers the coins that the wallet's browser can sign for. */
  isBrowser?: boolean;
  /** Without accounts that are only watched. */
  hideWatchMode?: boolean;
  canGoBack?: boolean;
  /** Marked in the list; else the wallet's current account is. */
  currentAddress?: string;
}
