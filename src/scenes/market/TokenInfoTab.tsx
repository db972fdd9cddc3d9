/** Tab with a description of the selected token, its key figures and its ratings. */
import { SecondaryButton } from '@ui/buttons';
import { Row, Text, View } from '@ui/kit';
import { postFormat } from '@ui/lists';
import type { Color } from '@ui/theme';
import { ScreenSize } from '@ui/tokens';
import type { TokenRatings } from '@wallet-sdk';
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import { open } from '@/navigation/open';
import { showToast } from '@/platform/toast';
import type { TokenInfoContent } from '@/services/cms/records';
import { onOpenLinkOnBrowser } from '@/store/openers';
import { loadAddressRating, loadAverageRating, sendRateToken } from '@/store/slices/tokenInfo';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { displayCurrency } from '@/utils/amounts';
import { useClock } from '../shared/useClock';
import { RatingList } from './RatingList';
import { getROI } from './rules';

interface Props {
  data: TokenInfoContent;
  assetAbbr: string;
  assetPrice: number;
  /** True while the tab is visible. */
  canFetch: boolean;
}

/**
 * Loads both ratings whenever the tab becomes visible or the asset changes while it is visible.
 * The description and key figures come in through `data` and are there from the start, while the
 * ratings arrive through the `tokenInfo` slice.
 */
export function TokenInfoTab({ data, assetAbbr, assetPrice, canFetch }: Props) {
  const dispatch = useAppDispatch();
  const { averageRating, addressRating } = useAppSelector((state) => state.tokenInfo);
  // Joins visibility and asset in one value for the effect. It turns null when the tab is hidden,
  // so showing the tab again counts as a change and reloads the ratings, even for the same asset.
  const shownAsset = canFetch ? assetAbbr : null;
  useEffect(() => {
    if (shownAsset === null) return;
    void dispatch(loadAverageRating());
    void dispatch(loadAddressRating());
  }, [dispatch, shownAsset]);

  // A failure ends in a message that contains the address, so the user can still open it by other
  // means.
  const openUrl = (url: string) =>
    onOpenLinkOnBrowser(url, true, false).catch(() =>
      showToast(`${t('balance.tokenInfo.openUrlError')} ${url}`, { position: 'top' }),
    );
  // Opens the rating screen with the record as it is now. The screen calls `onConfirm` with the
  // edited categories, and `done` is handed on to `sendRateToken`, which thereby controls when the
  // screen closes.
  const rate = (record: NonNullable<typeof addressRating>) =>
    open('RateToken', {
      data: record,
      onConfirm: (categories, done) => dispatch(sendRateToken(categories, done)),
    });

  // Undefined and null differ here. An undefined average shows the pale placeholder, and null
  // hides the summary. The changing key mounts the summary anew once the average is there, because
  // the stars get their number only as an initial value. An undefined own rating shows the
  // disabled card, a rating with categories the active one, and null or an empty list none.
  return (
    <View paddingX="medium" paddingTop="medium" style={styles.page}>
      <TokenDescription {...data} openUrl={openUrl} />
      {averageRating !== null && <RatingSummary key={averageRating ? 'read' : 'awaited'} data={averageRating} />}
      {addressRating === undefined && <RateCard />}
      {addressRating?.categories?.length ? <RateCard onPress={() => rate(addressRating)} /> : null}
      <TokenDetails {...data} roi={getROI(data.initialPrice, assetPrice)} assetAbbr={assetAbbr} />
    </View>
  );
}

/**
 * Only the fields that are displayed here, although the tab spreads the whole record into the
 * component.
 */
interface DescriptionProps extends Pick<TokenInfoContent, 'description' | 'projectUrl' | 'whitepaperUrl'> {
  openUrl: (url: string) => void;
}

/**
 * Shows the text and up to two link buttons; whatever is empty is left out. The conditions end in
 * null instead of using `&&`, because an empty string would otherwise become a child of a view,
 * and React Native allows text only inside a text element.
 */
function TokenDescription({ description, projectUrl, whitepaperUrl, openUrl }: DescriptionProps) {
  const links = [
    [projectUrl, t('balance.tokenInfo.projectBtn')],
    [whitepaperUrl, t('balance.tokenInfo.whitepaperBtn')],
  ] as const;
  return (
    <>
      {description ? (
        <View style={styles.description}>
          <Text role="heading">{t('balance.tokenInfo.descriptionTitle')}</Text>
          <Text size="tiny" lineHeight={18} color="balance.tokenInfo.texts">
            {description}
          </Text>
        </View>
      ) : null}
      <Row style={styles.links}>
        {links.map(([url, text]) =>
          url ? (
            <SecondaryButton key={text} onPress={() => openUrl(url)}>
              {text}
            </SecondaryButton>
          ) : null,
        )}
      </Row>
    </>
  );
}

/** Rating categories that are shown until the ratings are loaded. */
const CATEGORIES = ['team', 'roadmap', 'technology', 'usability', 'white_paper', 'community'];
/**
 * Has the same shape as loaded ratings, so both take the same path through `RatingSummary`. The
 * suffix gives the snake case names that `RatingList` translates: `white_paper` becomes
 * `white_paper_rating`.
 */
const UNKNOWN: TokenRatings = {
  average: 0,
  categoryAverages: CATEGORIES.map((name) => ({ id: name, category: `${name}_rating`, average: 0 })),
};

/** Average ratings by all users. Shown pale and without stars until they are loaded, so that nothing below moves. */
const RatingSummary = ({ data }: { data?: TokenRatings }) => {
  // An average of 0 is shown as a dash, which also covers the placeholder: 0 gives "-/5", while 4
  // gives "4.0/5".
  const { average, categoryAverages } = data ?? UNKNOWN;
  return (
    <View aria-busy={!data} style={!data && styles.pale}>
      <Row align="center" justify="space-between" style={styles.summary}>
        <View>
          <Text role="heading">{t('balance.tokenInfo.ratingTitle')}</Text>
          <Text size="tiny" color="balance.tokenInfo.texts">
            {t('balance.tokenInfo.byPeloraUsers')}
          </Text>
        </View>
        <Text color="balance.tokenInfo.average">
          {`${t('balance.tokenInfo.average')} ${average ? average.toFixed(1) : '-'}/5`}
        </Text>
      </Row>
      <RatingList
        disabled
        ratings={categoryAverages.map((category) => ({ name: category.category, stars: category.average }))}
      />
    </View>
  );
};

/** Card with a button to rate the token. Pale and disabled until the user's previous rating is loaded. */
const RateCard = ({ onPress }: { onPress?: () => void }) => (
  <View background="balance.tokenInfo.cardBg" borderRadius={8} style={[styles.card, !onPress && styles.pale]}>
    <Text align="center" color="balance.tokenInfo.rateCardTitle">
      {t('balance.tokenInfo.rateCardTitle')}
    </Text>
    <SecondaryButton disabled={!onPress} onPress={() => onPress?.()}>
      {t('balance.tokenInfo.rateItNow')}
    </SecondaryButton>
  </View>
);

/**
 * `roi` is a percentage as text, without the sign, which is added on display.
 */
interface DetailsProps extends TokenInfoContent {
  roi: string;
  assetAbbr: string;
}

/**
 * Lists the figures that are known, two in a row. A missing one is left out entirely, so the next
 * one takes its place. A total supply or market capitalisation of 0 counts as missing.
 */
function TokenDetails({ launchDate, totalSupply, marketCap, anotherInfo, roi, assetAbbr }: DetailsProps) {
  const launched = useClock(() => launchDate && postFormat(launchDate));
  // The text is parsed only to judge it; the display uses `roi` itself. If it isn't a number,
  // `gain` is NaN, and the figure is left out by the finite check.
  const gain = Number(roi);
  // A negative gain such as -12.5 takes the error color, a positive one the success color. For 0
  // and NaN both comparisons fail, and undefined lets `Fact` fall back to its default.
  const gainColor: Color | undefined = gain < 0 ? 'common.errorText' : gain > 0 ? 'common.successText' : undefined;
  return (
    <Row flexWrap="wrap" style={styles.facts}>
      {launched && <Fact name={t('balance.tokenInfo.launchDate')} value={launched} />}
      {totalSupply ? (
        <Fact name={t('balance.tokenInfo.totalSupply')} value={`${displayCurrency(totalSupply)} ${assetAbbr}`} />
      ) : null}
      {marketCap ? <Fact name={t('balance.tokenInfo.marketcap')} value={displayCurrency(marketCap)} /> : null}
      {Number.isFinite(gain) && <Fact name="ROI" value={`${roi}%`} color={gainColor} />}
      {anotherInfo ? <Fact name={t('balance.tokenInfo.anotherInfo')} value={anotherInfo} isWide /> : null}
    </Row>
  );
}

interface FactProps {
  name: string;
  value: string;
  color?: Color;
  /** Takes a whole row instead of half of one. */
  isWide?: boolean;
}

/**
 * The default color also applies when a caller passes undefined explicitly, which `TokenDetails`
 * does for a gain of 0.
 */
const Fact = ({ name, value, color = 'balance.tokenInfo.texts', isWide }: FactProps) => (
  <View width={isWide ? '100%' : '50%'} style={styles.fact}>
    <Text size="smaller">{name}</Text>
    <Text size="xsmall" color={color}>
      {value}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  pale: { opacity: 0.4 },
  page: { width: ScreenSize.width, paddingBottom: 32 },
  description: { gap: 8 },
  links: { gap: 10, marginTop: 16, marginBottom: 24 },
  summary: { marginBottom: 20 },
  card: { padding: 24, gap: 16, marginBottom: 32 },
  facts: { rowGap: 20 },
  fact: { gap: 4, paddingRight: 8 },
});
