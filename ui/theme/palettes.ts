/**
 * The colours of both themes: `by(dark, light)` picks the one for the theme. Each entry is a colour, a gradient of two
 * colours, a number or a picture. Code refers to an entry by its dotted path, such as "common.text".
 */

import { byTicker } from '@wallet-sdk/coins';
import logo from '@/assets/pictures/logo-pelora.svg';
import logoBlack from '@/assets/pictures/logo-pelora-black.svg';
import emptyDark from '@/assets/pictures/no-transactions-dark.svg';
import emptyLight from '@/assets/pictures/no-transactions-light.svg';
import refresh from '@/assets/pictures/refresh.svg';
import refreshDark from '@/assets/pictures/refresh-dark.svg';
import sirene from '@/assets/pictures/sirene-security.svg';
import sireneLight from '@/assets/pictures/sirene-security-light.svg';
import tavrin from '@/assets/pictures/tavrinsponsor.svg';
import tavrinLight from '@/assets/pictures/tavrinsponsor-light.svg';
import zelVip from '@/assets/pictures/zel-vip.svg';
import { COIN_PROFILES } from '@/config/coins';
import type { LiteralColor } from '@/config/colors';

/**
 * The argument of `palette`, which each palette also keeps as its `mode`. The style of the status
 * bar has this type too, but with the words the other way round: the dark palette holds "light"
 * and the light palette "dark", next to a dark and a light background.
 */
export type Mode = 'dark' | 'light';
/**
 * A pair of fixed length, so code that reads the start and the end gets a colour for both and
 * never `undefined`. It is `readonly` because a pair can be shared: `primary` is one and the same
 * array in `browser`, `common` and `swap`, and a change through one of these entries would show in
 * the others.
 */
type TwoColors = readonly [start: LiteralColor, end: LiteralColor];

/**
 * Keeps the type of a gradient as a pair. A bare array in the object below would be inferred as an
 * array of any length. An entry that needs a gradient but shows a single colour passes that colour
 * twice, such as two('#443083', '#443083').
 */
const two = (start: LiteralColor, end: LiteralColor): TwoColors => [start, end];

/**
 * Builds all colours for one theme. The helpers pick a value for each entry at once, so the result
 * holds plain values, and a change of theme means using the other palette rather than altering
 * this one. Both themes come from the same object literal, which gives them the same paths: an
 * entry can't exist in one theme and be missing in the other. The named colours come first because
 * the entries below reuse them, so a change to one of them reaches each entry that mentions it.
 */
function palette(mode: Mode) {
  // Picks a value of any type, such as a gradient or a picture. The dark theme's value always
  // comes first, but the names of pictures don't follow that order: `refreshDark` is the dark
  // drawing for the light theme and thus the second argument, whereas `emptyDark` is the picture
  // for the dark theme and thus the first.
  const choose = <Value>(dark: Value, light: Value): Value => (mode === 'dark' ? dark : light);
  // `choose` for single colours. The parameter types make the compiler check that both strings are
  // colours, and the result has the general type `LiteralColor` instead of the two exact strings.
  // For example, by('#FFFFFF', '#27284E') is white in the dark palette and dark blue in the light
  // one. Swapped arguments still compile, so the order needs attention.
  const by = (dark: LiteralColor, light: LiteralColor) => choose(dark, light);
  // For a colour that is equal in both themes. It returns its argument unchanged, but has it
  // checked as a colour and gives the entry the type `LiteralColor`, where a bare string would
  // become a `string`. Such a colour has to suit what surrounds it in both themes, like the dark
  // icon on a status badge that is itself bright in both.
  const same = (color: LiteralColor) => color;

  // Colour of the main texts. `common.text` has the same two colours but spells them out, so a
  // change here doesn't reach it and the two must be changed together to stay equal.
  const text = by('#FFFFFF', '#27284E');
  /** Colour of less important texts. */
  const quiet = by('#A1A3D2', '#5E60A2');
  /** Colour of captions, and of icons beside a text: fainter than `text`, stronger than `quiet`. */
  const caption = by('#C6C7EB', '#4E5092');
  /** `box` is the background of boxes on the page, `boxOnBox` that of boxes inside other boxes. */
  const box = by('#27284E', '#F2F2F2');
  // Each nested box moves further away from the page: in the dark theme the boxes get lighter,
  // from #27284E to #343560, and in the light theme darker, from #F2F2F2 to #E4E4F4. That brings
  // them closer to the colour of the texts, so a text that is just readable on the page can be too
  // faint here.
  const boxOnBox = by('#343560', '#E4E4F4');
  /** Background of a box that hardly differs from the page. */
  const well = by('#17173A', '#F7F7FC');
  /** Borders and separators: `line` on the page, `lineOnBox` on boxes. */
  const line = by('#2E2F47', '#DCDDF2');
  // Stronger than `line`, which would hardly show on a box: in the dark theme `line` is #2E2F47
  // and `box` is #27284E. Some entries also use this colour for areas, such as the background of
  // `contactItem` and the `lightBg` of `selectorTile`, so a new shade for borders recolours those
  // as well.
  const lineOnBox = by('#484A80', '#C6C7EB');
  /** Colour of icons for options that aren't selected. */
  const quietIcon = same('#7B7DB3');
  /** Colour of error messages. The red of error icons (`watermelon`) has too little contrast for texts. */
  const error = by('#FF5B5D', '#C8202A');
  // The main gradient, equal in both themes. A text on it needs a fixed colour too, like the white
  // of the `submit` button, because `text` turns dark in the light theme. The start colour is
  // repeated as a literal in `chart.line` and, as rgb(238, 63, 113), in the `backgroundActive` of
  // `toggle`, which don't follow a change here.
  const primary = two('#EE3F71', '#7D3FF1');

  // The nesting forms the paths: `address` inside `card` inside `balance` is
  // "balance.card.address". Renaming or moving an entry therefore changes its path, and the code
  // that uses the path must change with it. Entries can't refer to each other while the object is
  // being built, so a colour that several of them share has to be a constant above. In
  // `chartColors` the order matters: keys written after the spread replace those of the same name
  // from `byTicker`.
  return {
    balance: {
      dropTrigger: { selectCoin: caption, borderRight: line },
      card: {
        container: by('#1C1C3C', '#FFFFFF'),
        border: by('#27284E', '#E4E4F4'),
        accountName: text,
        address: quiet,
        amountUSD: quiet,
        divisory: line,
        cardInfoTitle: quiet,
        cardInfoText: text,
      },
      balanceNavigation: {
        textColor: text,
        buttonBorder: choose(two('#7B7DB3', '#343560'), two('#A1A3D2', '#DCDDF2')),
      },
      tooltip: {
        container: boxOnBox,
        tooltipIsOpen: boxOnBox,
        tooltipIsClose: same('transparent'),
        divisory: lineOnBox,
        title: caption,
        infoTile: caption,
        info: text,
      },
      transactionList: {
        title: text,
        /** The dark icon on a transaction's status badge. The badge itself is bright green, orange or red. */
        badgeStatusIcon: same('#0B0B1E'),
        confirmation: quiet,
        addressRow: quiet,
      },
      swiper: { iconEnabled: text, iconDisabled: quietIcon },
      tokenInfo: {
        average: text,
        webButtons: same('#443083'),
        texts: quiet,
        cardBg: box,
        starColor: by('#FFC837', '#D97800'),
        rateCardTitle: text,
      },
      seeAllTransactions: { title: text, buttonText: quiet },
      price: { labels: quiet },
      chart: { line: same('#EE3F71'), labels: quiet, bg: 0, bgLines: line },
    },
    browser: {
      text,
      secondaryText: quiet,
      icon: by('#fff', '#3D3F70'),
      secondaryIcon: quiet,
      home: { title: text, sectionText: by('#fff', '#5E60A2') },
      container: { footer: by('#000000', '#fff'), iconColor: quiet, body: by('#0B0B1E', '#fff') },
      contextMenu: {
        background: by('#3F415D', '#F2F2F2'),
        borderColor: same('rgba(0, 0, 0, 0.5)'),
        icon: by('#fff', '#3D3F70'),
        text: by('#fff', '#5E60A2'),
      },
      header: { background: by('#0B0B1E', '#fff'), explore: by('#fff', '#5E60A2'), more: quiet },
      footer: {
        background: by('#000000', '#fff'),
        icon: by('#fff', '#5E60A2'),
        iconDisabled: by('#585A92', '#C6C7EB'),
        sideMenu: { background: by('#2e2f47', '#C6C7EB') },
      },
      input: {
        textColor: text,
        background: by('#0B0B1E', '#fff'),
        iconColor: quiet,
        borderColor: by('#585A92', '#C6C7EB'),
        placeholderTextColor: quiet,
      },
      listModal: { time: quiet, description: quiet, voteIcon: quiet, voteIconActive: by('#fff', '#000000') },
      thumbnail: { loadingPrimary: by('#2E2F47', '#FFFFFF'), loadingSecondary: by('#191A2A', '#F2F2F2') },
      highRiskModal: {
        text,
        secondaryText: by('#fff', '#5E60A2'),
        background: by('#27284E', '#fff'),
        button: { background: primary },
      },
      toggle: {
        background: same('rgb(221, 222, 231)'),
        backgroundActive: same('rgb(238, 63, 113)'),
        backgroundInactive: same('rgb(102, 104, 143)'),
      },
      sign: {
        title: text,
        background: by('rgba(0, 0, 0, 0.4)', 'rgba(255, 255, 255, 0.8)'),
        card: {
          background: by('#27284E', '#fff'),
          borderColor: by('#27284E', '#fff'),
          shadowColor: by('#27284E', 'rgba(0, 0, 0, 0.2)'),
        },
        listItem: {
          title: by('#C6C7EB', '#5E60A2'),
          value: by('#FFFFFF', '#5E60A1'),
          background: by('#343560', '#F2F2F2'),
        },
        details: { background: box, highRisk: { background: same('#F43942') } },
        pin: {
          digit: by('#585A92', '#C6C7EB'),
          digitFilled: by('#B9BAD7', '#585A9B'),
          key: by('#585A92', '#7B7DB3'),
          keyDisabled: by('#3f415b', '#B9BAD7'),
          icon: quiet,
        },
        priorityButton: { border: same('#CB3485') },
        buttons: {
          cancel: {
            colors: two('#4E5092', '#5E60A2'),
            text: same('#fff'),
            start: { x: 0.25, y: 0.5 },
            end: { x: 0.75, y: 0.5 },
          },
          submit: { colors: primary, text: same('#fff'), start: { x: 0.25, y: 0.5 }, end: { x: 0.75, y: 0.5 } },
        },
      },
      cards: {
        background: by('#0B0B1E', '#FFFFFF'),
        border: by('#27284E', '#C6C7EB'),
        line: same('#cb3f9a'),
        subtitle: by('#A1A3D2', '#545698'),
      },
    },
    buyCrypto: {
      rightButton: caption,
      quoteOrder: { text: quiet },
      selectAddress: { text: quiet },
      order: { buttonText: text, confirmation: quiet, addressRow: quiet },
    },
    common: {
      text: by('#fff', '#27284E'),
      secondaryText: by('#585A92', '#7B7DB3'),
      quietText: quiet,
      quietIcon,
      successText: by('#37DD72', '#0F7A3C'),
      warningText: by('#FBB733', '#9A5B00'),
      errorText: error,
      icon: by('#fff', '#3D3F70'),
      secondaryIcon: by('#fff', '#7B7DB3'),
      divisory: by('#2e2f47', '#C6C7EB'),
      divisoryTwo: line,
      divisoryThree: lineOnBox,
      tokenItemBg: by('transparent', '#FFFFFF'),
      tokenItemBorder: by('transparent', '#F3F3F3'),
      background: by('#0B0B1E', '#FFFFFF'),
      secondaryBackground: by('#27274E', '#F2F2F2'),
      /** Green of icons and shapes that show success. Texts use `successText`. */
      weirdGreen: same('#37DD72'),
      /** Red of icons and shapes that show an error. Texts use `errorText`. */
      watermelon: same('#F43942'),
      logoBackground: well,
      borderColor: by('#585A92', '#7B7DB3'),
      activityIndicator: by('#fff', '#27284E'),
      infoBallon: by('#585A92', '#7B7DB2'),
      activeDot: by('#FFFFFF', '#27284E'),
      inactiveDot: by('#343560', '#7B7DB3'),
      gradient: {
        primary,
        background: choose(two('#0B0B1E', '#0B0B1E'), two('#fff', '#fff')),
        secondary: choose(
          two('rgba(39, 40, 78, 0.5)', 'rgba(68, 48, 131, 0.5)'),
          two('rgba(228, 224, 242, 0.35)', 'rgba(160, 130, 255, 0.35)'),
        ),
        orangeGradient: two('#F2880C', '#FC9F14'),
        goldGradient: two('#ff8008', '#ffc837'),
        redGradient: two('#F33F41', '#FF5B5D'),
        blueGradient: two('#169DE9', '#37B0F4'),
        darkBlueGradient: two('#4246CA', '#5457CA'),
        violetGradient: two('#C64ADA', '#DF67F2'),
        defaultDarkGradient: choose(two('transparent', '#4E50921E'), two('transparent', '#4E509214')),
      },
      refreshControl: {
        arrow: same('#51526b'),
        backgroundIOS: by('#ffffff', '#51526b'),
        background: same('#ffffff'),
      },
      /** Colours of the assets in the distribution chart, by ticker. */
      chartColors: {
        ...byTicker((ticker) => same(COIN_PROFILES[ticker].chartColor)),
        ZEL: same('#EA43C3'),
        RUX: same('#A44BED'),
        OTHERS: same('#3CBCA5'),
        NO_CRYPTO: same('#27284E'),
      },
    },
    components: {
      actions: {
        container: by('#27284E', '#FFFFFF'),
        title: text,
        buttonBg: by('#0B0B1E', '#FFFFFF'),
        showToggleBorder: lineOnBox,
      },
      addressBook: { addressCard: { cardSelectedBg: boxOnBox, accountInfo: caption } },
      buttonSelector: {
        selectedText: text,
        unselectedText: quiet,
        secondarySelectedText: text,
        secondaryUnselectedText: quiet,
        secondaryBg: box,
      },
      clipboardTip: { background: boxOnBox },
      explainFee: {
        container: by('#27284E', '#F2F2F2'),
        text: by('#A1A3D2', '#7B7DB3'),
        button: two('#443083', '#443083'),
      },
      distribution: { currencyBalance: quiet },
      gradientTiles: { icon: caption, text: caption },
      inputWithOptions: { tooltipBg: boxOnBox },
      itemWrapper: { background: well, textColor: text, iconColor: caption, labelColor: quiet },
      loadMore: { background: box },
      navigation: {
        statusBar: { style: choose<Mode>('light', 'dark'), background: by('#0B0B1E', '#fff') },
        buttomTabs: {
          iconColor: by('#585A92', '#A1A3D2'),
          selectedIconColor: by('#fff', '#27284E'),
          background: by('#000000', '#fff'),
        },
      },
      review: { container: box, text, stars: by('#FFC837', '#D07000'), button: two('#443083', '#443083') },
      selectToken: { name: quiet },
      selectTokenSwap: { borderColor: by('#585A92', '#7B7DB3'), tokenBackground: box },
      selectorTile: { darkBg: box, lightBg: lineOnBox, text: caption, icon: caption },
      tokenItem: {
        asteriskColor: caption,
        badgeBorder: lineOnBox,
        badgeLabel: quiet,
        currencyBalance: quiet,
        displayName: quiet,
      },
      unfreeze: { disabled: lineOnBox },
      pinModal: {
        digit: by('#2e2f47', '#C6C7EB'),
        digitFilled: by('#7B7DB3', '#585A9B'),
        keyDisabled: by('#3f415b', '#B9BAD7'),
        icon: by('#585A92', '#7B7DB3'),
      },
      byLove: { background: by('#0B0B1E', '#FFFFFF') },
      feeSelector: { title: quiet, background: box, buttonsFee: boxOnBox },
    },
    feed: { thumbBorder: line, tokenBg: boxOnBox, secondaryText: quiet, defaultImgBg: box, defaultIcon: quiet },
    home: {
      header: { asteriskColor: caption, criptoDescription: quiet, invisibleIcon: quiet },
      body: { buttonGroupBackground: well, inputIcon: quiet },
    },
    images: {
      refresh: choose(refresh, refreshDark),
      empty: choose(emptyDark, emptyLight),
      tavrinsponsor: choose(tavrin, tavrinLight),
      sireneSecurity: choose(sirene, sireneLight),
      zelVip,
      peloraLogo: choose(logo, logoBlack),
    },
    payments: {
      qrCodePayment: {
        text,
        invalidAddress: error,
        dashedLine: lineOnBox,
        addressColor: quiet,
        labelColor: quiet,
        feeTitle: text,
        feeTime: quiet,
      },
    },
    /** The card with the referral code, which has the primary gradient as background in both themes. */
    referral: {
      text: same('#443083'),
      secondaryText: same('#FFFFFF'),
      copyBackground: same('#FFFFFF'),
      white: same('#FFFFFF'),
      black: same('#0B0B1E'),
      borderColor: same('#585A92'),
    },
    receive: {
      addValue: { amount: text, qrCodeButton: box, qrCodeButtonLabel: text, amountLabel: quiet, howMuchLabel: quiet },
      description: {
        inputBorder: by('#585A92', '#7B7DB3'),
        inputPlaceholder: quiet,
        inputLabel: quiet,
        inputText: text,
      },
      requestDetail: {
        addressName: text,
        address: quiet,
        /** Always white, because scanners need dark QR codes on a light background. */
        qrCodePaper: same('#FFFFFF'),
        qrCodeDivisory: line,
        qrCodeWrapper: same('#FFFFFF'),
        label: quiet,
        price: text,
        description: text,
        amount: text,
      },
      qrCode: { border: by('#FFFFFF', '#C6C7EB') },
    },
    selectAccount: {
      unselectedTokenAbbr: quiet,
      inputIcon: quiet,
      selectCoinList: { iconColor: caption, background: box },
      allTokens: { divisory: line },
    },
    send: {
      rightButton: caption,
      badge: same('#F43942'),
      amount: quiet,
      stepOne: { text: quiet },
      stepTwo: { text: quiet, inputIcon: quiet, feeTitle: text, feeTime: quiet },
      accountsSearch: {
        background: box,
        icon: caption,
        contactItem: {
          text: quiet,
          background: lineOnBox,
          borderBottom: lineOnBox,
          underlayColor: well,
          chevronColor: quiet,
        },
      },
      transactionDetails: {
        amount: text,
        tokenName: quiet,
        defaultLabel: quiet,
        defaultValue: text,
        itemListBg: well,
        itemBg: well,
        feeDetails: { background: box, willReceiveDivisor: lineOnBox },
      },
      retryModal: { background: box, question: text },
    },
    staking: {
      carouselCard: { background: by('#1C1C3C', '#FFFFFF'), value: text, label: quiet, divisory: line },
      tokenPlaceholder: { color: box, fadeColor: boxOnBox },
      detail: { itemBorder: line },
    },
    swap: {
      alertTextColor: caption,
      howMuchTextColor: quiet,
      availableTextColor: quiet,
      notSelectedTextColor: quiet,
      labelTextColor: quiet,
      vipTierTableBg: choose(two('#343560', '#27284E'), two('#FFFFFF', '#F7F7FC')),
      vipTierBackground: box,
      vipTierBackgroundGradient: primary,
      vipTierArrow: box,
      vipTierIcon: caption,
      vipTierSecondaryText: caption,
      vipTierReduceFeesText: text,
      vipTierTertiaryText: caption,
      vipTierProgressBarBg: by('#0B0B1E', '#DCDDF2'),
      vipTierCloseButton: caption,
      vipTierTableDivisory: lineOnBox,
      vipTierTableHeaderDivisory: lineOnBox,
      vipTierDivisory: lineOnBox,
      goldGradientText: same('#0B0B1E'),
    },
    transactionDetails: {
      itemInfo: quiet,
      itemIcon: caption,
      defaultIcon: quiet,
      confirmed: by('#3FE77B', '#37DD72'),
      unconfirmed: by('#FF4465', '#F43942'),
      sectionTitle: quiet,
      detail: text,
      swapRow: well,
      modalItemBg: box,
      header: { icon: text, status: quiet, transactionAmount: { title: quiet, amount: text, tokenName: quiet } },
    },
    votes: {
      background: boxOnBox,
      outlineButtonText: text,
      secondaryBackground: box,
      secondaryText: quiet,
      text,
    },
    loading: { background: by('#0B0B1E', '#ffffff') },
    mode,
  };
}

/**
 * Derived from the function, so a new entry becomes part of the type without a second declaration.
 * Both palettes have this type, because the helpers return general types and not the exact
 * colours, and so either one fits wherever a palette is expected.
 */
export type Palette = ReturnType<typeof palette>;
/**
 * Built once, when this module loads. The chart colours are read from `COIN_PROFILES` at that
 * moment, so that table must be complete by then. A circular import that reached this line earlier
 * would fail.
 */
export const darkPalette = palette('dark');
/**
 * Has the same paths as `darkPalette`, with the second argument of each `by` and `choose`:
 * `common.background` is #0B0B1E there and #FFFFFF here, while `referral.text` is #443083 in both.
 * The second call creates its nested objects and gradients anew, so the two palettes share none of
 * them.
 */
export const lightPalette = palette('light');
