/*
 * Holds the two tables by which `parseTranslations` finds the texts of a catalogue in CMS
 * documents. `DOCUMENT_SECTIONS` maps a document's type to the top-level sections to read from it,
 * and documents of other types are skipped. The parser then walks the English catalogue's
 * structure within each section and asks `FIELD_RULES`, through `fieldName`, which field holds
 * each text. No section is listed under two types, so documents of different types never replace
 * each other's texts. A new English text needs an entry here only if its field deviates from the
 * rule of its group.
 */
import { byTicker } from '@wallet-sdk/coins';

/**
 * Rules for the field names in the CMS's translation documents, by group of texts. A field's name is the text's name in
 * snake case, between the group's prefix and suffix. Texts in `bare` have no prefix and suffix. `names` lists the
 * fields that don't follow these rules.
 */
interface FieldRule {
  /**
   * Is put before the name exactly as written, so it needs its own trailing underscore, and
   * capitals such as those in `receive_chooseBox_` are kept. In `swap.alert`, `quoteBaseCheck`
   * becomes `alert_` + `quote_base_check`. Subgroups don't inherit it: `send.step1.error` repeats
   * the `step1_` of its parent. Groups of one document that share a prefix also share its fields.
   * `createWalletStep1` and `createWalletStep2` both use `create_wallet_`, so the second one lists
   * its title and description in `names`. Otherwise its title would be read from
   * `create_wallet_title`, the name that the first group's prefix gives to a title.
   */
  prefix?: string;
  /**
   * Is put after the name in snake case, with its own leading underscore, and can be used with or
   * without a prefix. A text named `loadNews` would be read from `feed_load_news_error` in
   * `feed.error`, but from `load_news_error` in `submitTransaction.error`, which has no prefix. It
   * applies to each text of the group that isn't in `bare` or `names`. If just one text has such
   * an ending, list its full field in `names` instead, as `scanPayment.error` does for
   * `convertCurrency`.
   */
  suffix?: string;
  /**
   * Lists names as the catalogue spells them, not as the CMS does, because they are compared
   * before the conversion to snake case. In `transactions`, `loadMore` is read from `load_more`
   * instead of `transaction_load_more`. Digits are separated as well: `oldAprMessage1` gives
   * `old_apr_message_1`. The conversion keeps the spelling, so `hasUnfozenBalanceMessage1` gives
   * `has_unfozen_balance_message_1`, while its sibling with the number 2 needs an entry in `names`
   * because its field is spelt differently. An entry matters only in a group with a prefix or
   * suffix, and `names` takes precedence over it.
   */
  bare?: readonly string[];
  /**
   * Maps a text's name in the catalogue to its complete field name. The value is used as it is,
   * without prefix, suffix or conversion, so it must repeat the prefix if the field has one.
   * `qrCode` in `send.step1.error` is an example: the rule would give `step1_error_qr_code`, but
   * the field is `step1_error_qrCode`. Likewise, `last7Days` would give `last_7_days` instead of
   * `last_seven_days`. Keep odd spellings such as `withdraw_widthdraw`, since a name that doesn't
   * match the document's field yields null instead of an error. The tests check that each key
   * exists in the English catalogue.
   */
  names?: Readonly<Record<string, string>>;
}

/**
 * The keys are full dotted paths and must match exactly, so the rule of `send.step2` doesn't
 * affect `send.step2.addressbook`. A group without an entry uses plain snake case. The order of
 * the groups has no effect, but in `balance.card.stakingLabel` the spread must stay first: TRX and
 * XRP then replace the general `unconfirmed`. Equal prefixes are independent if the groups belong
 * to different documents, such as `news_` in `feed.news` and `notifications.news`. Entries that
 * `SPECIAL` in `parseTranslations.ts` handles, such as `staking.unstakeExplanation`, never reach
 * these rules.
 */
export const FIELD_RULES: Readonly<Record<string, FieldRule>> = {
  'balance.swiper': {
    names: {
      transactionsTitle: 'swiper_transactions_title',
      tokensTitle: 'swiper_tokens_title',
      priceTitle: 'swiper_price_title',
      tokenInfo: 'swiper_token_info_title',
      emptyTokens: 'swiper_empty_tokens',
    },
  },
  'balance.tokenInfo': {
    names: {
      confirmRate: 'confirm_rate_button',
    },
  },
  'balance.card': {
    names: {
      low: 'economy',
      standard: 'regular',
      high: 'priority',
    },
  },
  'balance.card.stakingLabel': {
    names: { ...byTicker(() => 'unconfirmed'), TRX: 'staking', XRP: 'reserved_balance' },
  },
  'balance.navigation': {
    names: {
      staking: 'staking_action_button',
      buyCrypto: 'buy_now',
    },
  },
  explainFee: {
    prefix: 'fee_explain_',
    names: {
      subTitle: 'fee_explain_subtitle',
    },
  },
  selectAccount: {
    names: {
      title: 'select_account',
    },
  },
  transactions: {
    prefix: 'transaction_',
    bare: ['loadMore', 'allTokens'],
    names: {
      title: 'transactions',
      rewardsWithdraw: 'transaction_reward_withdraw',
    },
  },
  transactionDetail: {
    prefix: 'transaction_detail_',
    bare: ['swapId', 'speedUp'],
    names: {
      title: 'transaction_detail',
      trxBurned: 'transaction_detail_burned',
      distributionVotes: 'transaction_detail_distribution_vote',
      energyUsageTotal: 'transaction_detail_energy_usage',
      explorerUrl: 'transaction_detail_explore_url',
      speedUpCancel: 'cancel_speed_up',
    },
  },
  'browser.header.input': {
    prefix: 'input_',
  },
  'browser.scene': {
    prefix: 'scene_',
  },
  'browser.wallet.sideMenu': {
    prefix: 'side_menu_',
  },
  'browser.history': {
    prefix: 'history_',
    names: {
      clearHistory: 'clear_history_message',
      cancel: 'cancel_clear_history',
      yes: 'confirm_clear_history',
      noHistory: 'empty_history',
    },
  },
  'browser.bookmark': {
    prefix: 'bookmark_',
    names: {
      noFavorites: 'empty_favorites',
    },
  },
  'browser.browser': {
    names: {
      title: 'browser',
    },
  },
  'browser.browser.highRiskModal': {
    prefix: 'high_risk_',
    bare: ['takeMeOut', 'continue'],
  },
  'browser.browser.blockedModal': {
    prefix: 'blocked_',
  },
  'browser.sections.recents': {
    names: {
      title: 'recents',
    },
  },
  'browser.permissions.buttons': {
    prefix: 'request_permission_',
    names: {
      request: 'request_permission_again',
    },
  },
  'browser.permissions.camera': {
    prefix: 'camera_permission_error_',
  },
  'browser.permissions.storage': {
    prefix: 'storage_permission_error_',
  },
  feed: {
    prefix: 'feed_',
  },
  'feed.notifications': {
    prefix: 'notifications_',
  },
  'feed.news': {
    prefix: 'news_',
    names: {
      featured: 'featured_text',
      filterTokens: 'news_filter_articles',
    },
  },
  'feed.error': {
    prefix: 'feed_',
    suffix: '_error',
  },
  freeze: {
    names: {
      unFreezeButton: 'unfreeze_button',
    },
  },
  'freeze.detail': {
    prefix: 'detail_',
    names: {
      freezeTitle: 'freeze_detail_title',
      unfreezeTitle: 'unfreeze_detail_title',
    },
  },
  'freeze.unfreeze': {
    prefix: 'unfreeze_',
  },
  'freeze.error': {
    prefix: 'error_',
  },
  'notifications.signals': {
    prefix: 'signals_',
  },
  'notifications.airdrops': {
    prefix: 'airdrops_',
  },
  'notifications.bounty': {
    prefix: 'bounty_',
  },
  'notifications.news': {
    prefix: 'news_',
  },
  'notifications.empty': {
    prefix: 'empty_list_',
  },
  'scanPayment.error': {
    names: {
      okButtonAlert: 'ok',
      convertCurrency: 'convert_currency_error',
    },
  },
  'scanPayment.QRScanner': {
    names: {
      description: 'description_text',
      invalidQrCode: 'invalid_qrcode',
    },
  },
  'scanPayment.QRScanner.permissionMessage': {
    prefix: 'permission_',
    names: {
      title: 'permission_message_title',
    },
  },
  'scanPayment.makePayment': {
    prefix: 'make_payment_',
    names: {
      pay: 'make_payment_scan',
    },
  },
  'scanPayment.makePayment.error': {
    prefix: 'make_payment_error_',
    bare: ['feeGreaterThanAmount', 'feeGreaterThanBalance', 'amountLessThanZero', 'calcFeeError'],
  },
  pin: {
    names: {
      title: 'pin_title',
    },
  },
  portfolio: {
    names: {
      title: 'header_title',
      or: 'settings_at_top',
    },
  },
  'addAccount.init': {
    prefix: 'add_account_',
  },
  'addAccount.create': {
    prefix: 'create_',
    names: {
      numberAccounts: 'create_formulary_number_of_accounts',
      inputName: 'create_formulary_input_name',
      buttonText: 'create_gradient_text',
    },
  },
  'addAccount.restore': {
    prefix: 'restore_',
    names: {
      numberAccounts: 'restore_formulary_number_of_accounts',
      inputName: 'restore_formulary_input_name',
      buttonText: 'restore_gradient_text',
    },
  },
  'addAccount.import': {
    prefix: 'import_',
    names: {
      inputName: 'import_formulary_input_name',
      inputPrivateKey: 'import_formulary_input_private_key',
      inputAddress: 'import_formulary_input_address',
      buttonText: 'import_gradient_text',
    },
  },
  'addAccount.watch': {
    prefix: 'watch_mode_',
    names: {
      inputName: 'watch_mode_formulary_input_name',
      inputAddress: 'watch_mode_formulary_input_address',
      addToPortfolioTitle: 'watch_mode_portfolio_title',
      addToPortfolioText: 'watch_mode_portfolio_description',
      buttonText: 'watch_mode_gradient_text',
    },
  },
  addAccount: {
    prefix: 'add_account_',
  },
  tokenFilter: {
    prefix: 'token_filter_',
    names: {
      allBlockchain: 'token_filter_select_all',
    },
  },
  distribution: {
    prefix: 'distribution_',
    bare: ['others'],
  },
  receive: {
    names: {
      specifyAbilling: 'specify_billing',
    },
  },
  'receive.chooseBox': {
    prefix: 'receive_chooseBox_',
  },
  'receive.button': {
    prefix: 'receive_',
    names: {
      copy: 'receive_button_copy',
      share: 'receive_button_share',
    },
  },
  'receive.tabs': {
    prefix: 'receive_tabs_',
  },
  'receive.initializedAccountAlert': {
    prefix: 'initialized_account_alert_',
  },
  'receive.fetchErrorAlert': {
    prefix: 'fetch_error_alert_',
  },
  'review.rate': {
    prefix: 'rate_',
    names: {
      close: 'rate_review_later',
    },
  },
  'review.reason': {
    names: {
      title: 'reason_title',
      subtitle: 'reason_subtitle',
      tellUs: 'reason_tell_us',
      nextButton: 'reason_submit',
      textPlaceholder: 'reason_text_area_place_holder',
      back: 'reason_back',
    },
  },
  'review.submitReview': {
    prefix: 'submit_review_',
    names: {
      closeButton: 'submit_review_button_close',
    },
  },
  'review.strongSubmitReview': {
    names: {
      title: 's_submit_review_title',
      subtitle: 's_submit_review_subtitle',
      redirectStore: 's_strong_review_redirect_store',
      closeButton: 's_strong_review_close',
    },
  },
  'send.error': {
    prefix: 'error_',
  },
  'send.input': {
    prefix: 'input_',
  },
  'send.select': {
    prefix: 'select_',
  },
  'send.contact': {
    prefix: 'contact_',
  },
  'send.step1.switch': {
    prefix: 'step1_switch_',
  },
  'send.step1.newContact': {
    prefix: 'step1_new_contact_',
  },
  'send.step1.accountsSearch': {
    prefix: 'step1_accounts_search_',
  },
  'send.step1': {
    prefix: 'step1_',
    names: {
      placeholderText: 'step1_balance_placeholder',
    },
  },
  'send.step1.error': {
    prefix: 'step1_error_',
    names: {
      qrCode: 'step1_error_qrCode',
    },
  },
  'send.step2.description.input': {
    prefix: 'step2_description_input_',
  },
  'send.step2.multipleTokens': {
    prefix: 'step2_multipleTokens_',
  },
  'send.step2': {
    names: {
      submitButton: 'step2_submit_button',
      noBalance: 'step2_not_enough_balance',
      notEnoughBalance: 'not_enough_balance_to_pay_fee',
    },
  },
  'send.step2.addressbook': {
    prefix: 'step2_addressbook_',
  },
  'send.step2.contractAlert': {
    prefix: 'step2_contract_alert_',
  },
  'send.step2.memoInfoAlert': {
    prefix: 'memo_info_alert_',
  },
  'send.step2.unitializedAccountAlert': {
    prefix: 'unitialized_account_alert_',
    names: {
      message: 'unitialized_account_alert_message_1',
    },
  },
  'send.step2.fetchErrorAlert': {
    prefix: 'fetch_error_alert_',
  },
  'send.step2.memoError': {
    prefix: 'memo_error_message_',
  },
  'send.addressBook': {
    prefix: 'addressbook_',
  },
  'send.details': {
    prefix: 'details_',
    bare: ['sendMax', 'feeDetails'],
    names: {
      pendingTrasactionsError: 'details_pending_transactions_error',
      date: 'details_transaction_date',
    },
  },
  'send.details.retryModal': {
    prefix: 'details_retry_modal_',
  },
  'send.details.retryModal.buttons': {
    prefix: 'details_retry_modal_buttons_',
  },
  'send.success': {
    prefix: 'success_',
  },
  'send.partialSuccess': {
    prefix: 'partial_success_',
  },
  'send.failed': {
    prefix: 'failed_',
  },
  'send.feeSelector': {
    prefix: 'fee_selector_',
    bare: ['feeRateException'],
  },
  'send.feeSelector.options': {
    prefix: 'fee_selector_',
  },
  'send.feeSelector.explanation': {
    names: {
      gasPriceTitle: 'fee_selector_gas_price_explanation_title',
      gasLimitTitle: 'fee_selector_gas_limit_explanation_title',
      gasPriceMessage: 'fee_selector_gas_price_explanation_message',
      gasLimitMessage: 'fee_selector_gas_limit_explanation_message',
      satsPerByteMessage: 'fee_selector_sats_per_byte_explanation_message',
      nonceMessage: 'fee_selector_nonce_explain_message',
    },
  },
  'send.feeSelector.customInputs': {
    prefix: 'fee_selector_',
    bare: ['gasFieldPlaceholder'],
    names: {
      sectionTitle: 'fee_selector_inputs_section_title',
      gasPrice: 'fee_selector_gas_price_input',
      gasLimit: 'fee_selector_gas_limit_input',
      satsPerByteValidation: 'fee_selector_satsperbyte_validation',
      nonceValidation: 'custom_fee_nonce_error',
      nonceFieldPlaceholder: 'nonce_place_holder',
    },
  },
  'settings.buyCrypto': {
    names: {
      simplexTitle: 'buy_crypto_title',
      transakTitle: 'buy_cripto',
    },
  },
  'settings.sectionTitles': {
    names: {
      languageAndLocalization: 'localization',
      social: 'social_title',
    },
  },
  'settings.theme': {
    names: {
      successTitle: 'theme_choose',
      manualRestartDescription: 'theme_choose_description',
    },
  },
  'settings.language': {
    prefix: 'language_',
    names: {
      title: 'language',
      successTitle: 'language_choose_success',
      manualRestartDescription: 'language_choose_description',
    },
  },
  'settings.currency': {
    prefix: 'currency_',
    names: {
      title: 'currency',
      successTitle: 'currency_choose_success',
      description: 'currency_choose_description',
    },
  },
  'settings.reset': {
    prefix: 'reset_',
  },
  'settings.addressBook': {
    prefix: 'addressbook_',
    names: {
      title: 'addressbook',
      accountsTitle: 'addressbook_account',
      contactsTitle: 'addressbook_contacts',
      addContact: 'addressbook_addcontact',
      actionModalTitle: 'addressbook_modal_title',
    },
  },
  'settings.addressBook.shared': {
    prefix: 'addressbook_',
  },
  'settings.backupWallet': {
    prefix: 'backupwallet_',
    names: {
      title: 'backup_wallet',
      beware: 'backupwallet_beware_scams',
      privateKeyModeAlert: 'backupwallet_private_key_alert',
    },
  },
  'settings.biometry.register': {
    prefix: 'register_',
  },
  'settings.biometry.auth': {
    prefix: 'auth_',
  },
  'settings.referral': {
    prefix: 'referral_',
    bare: ['inviteCode', 'commissionText', 'shareText', 'linkCopied', 'referralBy'],
    names: {
      title: 'invite_friends',
    },
  },
  'settings.referral.share': {
    prefix: 'referral_share_',
    names: {
      dialogTitle: 'referal_share_dialog_title',
    },
  },
  'contract.button': {
    prefix: 'button_',
  },
  'contract.error': {
    prefix: 'error_',
  },
  'contract.card.options': {
    prefix: 'card_options_',
  },
  'contract.card': {
    prefix: 'card_',
  },
  buyCrypto: {
    names: {
      clipboardCopy: 'clipboard_copied',
      clipboardCopyError: 'clipboard_copied_error',
    },
  },
  'buyCrypto.tabs': {
    names: {
      one: 'buy_crypto_tab_1',
      two: 'buy_crypto_tab_2',
    },
  },
  'buyCrypto.quoteOrder': {
    prefix: 'quote_order_',
    bare: ['countryError'],
  },
  'buyCrypto.selectCrypto': {
    prefix: 'select_crypto_',
    names: {
      centerText: 'select_center_text',
    },
  },
  'buyCrypto.selectDepositAddress': {
    prefix: 'select_address_',
    bare: ['redirectError'],
    names: {
      memoInputPlaceholder: 'select_address_memo_place_holder',
      selectAccountLabel: 'select_address_select_acc_label',
      selectAccountPlaceHolder: 'select_address_select_acc_palceholder',
    },
  },
  'buyCrypto.selectDepositAddress.memoInfoAlert': {
    prefix: 'memo_info_alert_',
  },
  'buyCrypto.selectDepositAddress.unitializedAccountAlert': {
    prefix: 'unitialized_account_alert_',
    names: {
      message: 'unitialized_account_alert_message_1',
    },
  },
  'buyCrypto.selectDepositAddress.fetchErrorAlert': {
    prefix: 'fetch_error_alert_',
  },
  'buyCrypto.banner': {
    prefix: 'banner_',
  },
  'buyCrypto.paymentHistory': {
    names: {
      titleOders: 'orders_title',
      titleOder: 'order_title',
      paymentBy: 'payment_made_by',
      depositAddress: 'user_deposit_address',
    },
  },
  'buyCrypto.paymentHistory.status': {
    prefix: 'status_',
    bare: ['submitted'],
  },
  'buyCrypto.paymentHistory.badges': {
    prefix: 'simplex_',
    suffix: '_badge',
  },
  'buyCrypto.paymentHistory.question': {
    prefix: 'redirect_simplex_',
    names: {
      title: 'question_have_problem',
      message: 'message_have_problem',
    },
  },
  'buyCrypto.applePay': {
    prefix: 'apple_pay_',
  },
  staking: {
    names: {
      last7Days: 'last_seven_days',
      tabOptOne: 'first_opt',
      tabOptTwo: 'second_opt',
    },
  },
  'staking.stepOne': {
    prefix: 'step_one_',
  },
  'staking.details': {
    prefix: 'details_',
    bare: ['notEnoughEnergy', 'notEnoughEnergyBalanceClaim'],
  },
  'staking.withdraw': {
    prefix: 'withdraw_',
    bare: [
      'clipboardCopied',
      'noNeedToClaim',
      'unstake',
      'needToUnfreezeBeforeWithdraw',
      'explanationAprMessageButton',
      'oldAprTitle',
      'oldAprMessage1',
      'oldAprMessage2',
      'hasUnfrozenBalanceTitle',
      'hasUnfozenBalanceMessage1',
      'stakingModalTitle',
      'stakingModalText',
      'earningZelText',
      'notEnoughBalance',
    ],
    names: {
      withdraw: 'withdraw_widthdraw',
      hasUnfozenBalanceMessage2: 'has_unfrozen_balance_message_2',
    },
  },
  'submitTransaction.button': {
    prefix: 'button_',
  },
  'submitTransaction.feeSection': {
    prefix: 'fee_detail_',
  },
  'submitTransaction.transactionDetailSection': {
    prefix: 'transaction_details_',
  },
  'submitTransaction.error': {
    suffix: '_error',
  },
  swap: {
    names: {
      keyPadLabelPay: 'keypad_label_pay',
      keyPadLabelGet: 'keypad_label_get',
    },
  },
  'swap.alert': {
    prefix: 'alert_',
    names: {
      blockchainDelay: 'alert_block_chain_delay',
      tokenHasNoActiveKeyPair: 'alert_token_has_no_active_keypair',
      couldNotFetchKeyPair: 'alert_could_not_fetch_keypair',
    },
  },
  'swap.error': {
    prefix: 'error_',
  },
  'swap.button': {
    prefix: 'button_',
    names: {
      convertNow: 'button_confirm',
    },
  },
  'swap.confirmation': {
    names: {
      title: 'confirmation_title',
    },
  },
  'swap.finish': {
    names: {
      broadcastId: 'broadcast_id_label',
    },
  },
  'swap.vipTier': {
    names: {
      RuxHold: 'zel_hold',
      fee: 'vip_tier_fee',
      feeinRux: 'fee_in_zel',
      discountUsingRux: 'discount_using_zel',
    },
  },
  'swap.selectAsset': {
    prefix: 'select_asset_',
    names: {
      searchInput: 'select_asset_search_place_holder',
    },
  },
  'swap.memoInfoAlert': {
    prefix: 'memo_info_alert_',
  },
  'swap.unitializedAccountAlert': {
    prefix: 'unitialized_account_alert_',
    names: {
      message: 'unitialized_account_alert_message_1',
    },
  },
  'swap.fetchErrorAlert': {
    prefix: 'fetch_error_alert_',
  },
  'swap.memoError': {
    prefix: 'memo_error_message_',
  },
  votes: {
    names: {
      official: 'cv_official',
      confirmVotes: 'confirm_button',
    },
  },
  'votes.voteModal': {
    names: {
      title: 'vote_modal_title',
      clear: 'clear_votes',
      setVote: 'button_gradient_text',
    },
  },
  'votes.voteDetail': {
    prefix: 'detail_',
    names: {
      amount: 'detail_reward_amount',
    },
  },
  'votes.error': {
    prefix: 'error_',
  },
  welcome: {
    names: {
      addressbookTitle: 'address_book_title',
      addressbookSubtitle: 'address_book_subtitle',
      multiAccountsTitle: 'multiple_accounts_title',
      multiAccountsSubtitle: 'multiple_accounts_subtitle',
    },
  },
  privacyPolicy: {
    prefix: 'privacy_policy_',
    names: {
      errorLoad: 'privacy_policy_error',
    },
  },
  createWalletStep1: {
    prefix: 'create_wallet_',
    names: {
      seedExplanation: 'create_wallet_explanation_info',
    },
  },
  createWalletStep2: {
    prefix: 'create_wallet_',
    names: {
      title: 'create_wallet_title_step2',
      description: 'create_wallet_description_step2',
    },
  },
  securityModal: {
    prefix: 'alert_modal_',
    names: {
      description: 'alert_modal_subtitle',
      descriptionTwo: 'alert_modal_subtitle_two',
      descriptionThree: 'alert_modal_subtitle_three',
      beware: 'alert_modal_save_beware',
    },
  },
  restoreWallet: {
    prefix: 'restore_',
    bare: ['restoreButton', 'loading'],
    names: {
      warningOkbutton: 'restore_ok_button',
      warningCancelButton: 'restore_cancel_button',
    },
  },
  'restoreWallet.error': {
    prefix: 'restore_error_',
    names: {
      invalidSeed: 'restore_invalid_seed_error',
    },
  },
  enableBiometry: {
    prefix: 'enable_biometry_',
  },
  addReferralCode: {
    names: {
      title: 'message_title',
      subtitle: 'message_subtitle',
    },
  },
};

/** The sections of the catalogue that each type of document contains. */
export const DOCUMENT_SECTIONS = {
  balance_screen: ['balance', 'explainFee', 'selectAccount', 'transactions', 'transactionDetail'],
  browser: ['browser'],
  feed_screen: ['feed'],
  freeze_screen: ['freeze'],
  notification_screen: ['notifications'],
  payment_screen: ['scanPayment'],
  pin_screen: ['pin'],
  portfolio: ['portfolio', 'addAccount', 'tokenFilter', 'distribution'],
  receive_screen: ['receive'],
  review_modal: ['review'],
  send_flow: ['send'],
  settings_screen: ['settings'],
  sign_contract_modal: ['contract'],
  simplex_flow: ['buyCrypto'],
  staking_screen: ['staking'],
  submit_transaction_screen: ['submitTransaction'],
  swap_flow: ['swap'],
  vote_screen: ['votes'],
  welcome_screen: [
    'welcome',
    'privacyPolicy',
    'createWalletStep1',
    'createWalletStep2',
    'securityModal',
    'restoreWallet',
    'enableBiometry',
    'addReferralCode',
  ],
} as const;
