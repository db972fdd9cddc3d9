/** Keys of the device's key-value entries. Some spellings are odd and stay so: they are what installed wallets hold. */

export const USER_PREFERRED_CURRENCY = '@Corvane:userPreferredCurrency';
export const USER_PREFERRED_LANGUAGE = '@Corvane:userPreferredLanguage';
export const USER_STATUS = '@Corvane:useStatus';
/** The accepted privacy policy. */
export const USER_PRIVACY = '@Corvane:policy';
export const ALWAYS_ASK_PIN = '@Corvane:alwaysAskPin';
/** Biometry flag and encrypted PIN of older versions, moved into the settings record. */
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
/** Prefix of one key per staking token: the prefix, a hyphen and the token's id. */
export const STAKING_SUM = '@Corvane:stakingSum';
export const TRANSLATIONS_STORAGE = '@Pelora:translations';
export const LANGUAGES_STORAGE = '@Pelora:languages';
export const REMOTE_CONFIG = '@Pelora:remoteConfigs';
export const REVIEW_DATE = '@Pelora:reviewDate';
/** Its user asked for the way to its words; gone once it was shown. */
export const WALLET_LOST = '@Pelora:walletLost';
/** How a browser is known to the back ends; phones have an id of their own. */
export const DEVICE_ID = '@Pelora:deviceId';
export const REFERRAL_CODE_SHOWED = 'referral@showToast';
/** Until when a copied secret may be on the clipboard. */
export const COPIED_SECRET = '@Pelora:copiedSecret';
