/**
 * Keys of the device's key-value storage. Odd spellings must stay, because installed wallets have stored data under
 * these keys.
 */

export const USER_PREFERRED_CURRENCY = '@Corvane:userPreferredCurrency';
export const USER_PREFERRED_LANGUAGE = '@Corvane:userPreferredLanguage';
export const USER_STATUS = '@Corvane:useStatus';
/** Set once the user has accepted the privacy policy. */
export const USER_PRIVACY = '@Corvane:policy';
export const ALWAYS_ASK_PIN = '@Corvane:alwaysAskPin';
/**
 * Keys that older versions used: for whether biometry is on, and for the encrypted PIN. The wallet moves both values to
 * the settings record.
 */
export const USE_BIOMETRY = '@Corvane:useBiometry';
export const ENCRYPTED_PIN = '@Corvane:encryptedPin';
export const USER_SUBSCRIPTION_ENABLED = '@Corvane:userSubscriptionEnabled';
export const USER_FILTERED_TOKENS = '@Corvane:userFilteredTokens';
export const FAVORITE_EXCHANGES = '@Corvane:favoriteExchanges';
export const ASK_PIN_EX = '@Corvane:askPinEx';
export const GLOBAL_THEME = '@Pelora:globalTheme';
export const GLOBAL_CURRENCY = '@Pelora:globalCurrency';
export const AUTOSIGN_LIST = '@Corvane:signList';
export const DAPPS_HOME_HISTORY = '@Corvane:dappsHomehHistory';
export const DAPPS_SEARCH_HISTORY = '@Corvane:dappsSearchHistory';
export const DAPPS_BOOKMARK = '@Corvane:dappsBookmark';
/** Prefix of the keys that store one entry per staking token. A hyphen and the token's id follow. */
export const STAKING_SUM = '@Corvane:stakingSum';
export const TRANSLATIONS_STORAGE = '@Pelora:translations';
export const LANGUAGES_STORAGE = '@Pelora:languages';
export const REMOTE_CONFIG = '@Pelora:remoteConfigs';
export const REVIEW_DATE = '@Pelora:reviewDate';
/**
 * Set if the wallet's keys are lost and the user chose to restore the wallet with the twelve words. The next start
 * shows the screen for that and deletes the entry.
 */
export const WALLET_LOST = '@Pelora:walletLost';
/** Random id by which servers recognise a browser. Phones have an id of their own. */
export const DEVICE_ID = '@Pelora:deviceId';
export const REFERRAL_CODE_SHOWED = 'referral@showToast';
/**
 * Set while a copied secret is on the clipboard. Contains the time at which the wallet must remove the secret from
 * there.
 */
export const COPIED_SECRET = '@Pelora:copiedSecret';
