/*
 * Shows the built-in cards and the categories of the CMS in two columns. While the cards are
 * visible and no list of categories has been stored, an effect passes `read` to `retryUntilRead`,
 * and `read` reports success once `fetchCategories` returns a list, even an empty one. The list
 * then stays in state, so hiding and showing the cards doesn't fetch it again. A tap hands the
 * card to `onCallModal`.
 */
import { Text, Touchable } from '@ui/kit';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { retryUntilRead } from '@/utils/retryUntilRead';
import { compareVersions } from '@/utils/versions';
import { useTerms, useTheme } from '../base/contexts';
import { type BrowserCategory, browserCms } from './browserCms';
import { type Card, getCategoriesTranslations, getDefaultCategories } from './categories';
import { DappThumbnail, pictureOf } from './DappThumbnail';
import type { SitePicture } from './sitePicture';

/**
 * Fetches the categories of sites from the CMS. Returns an empty list if the CMS switches them off for this version of
 * the wallet. Returns undefined if the CMS can't be reached.
 */
async function fetchCategories(appVersion: string): Promise<BrowserCategory[] | undefined> {
  const config = await browserCms.fetchRemoteConfig();
  if (!config) return undefined;
  if (!config.isCategoriesAndroidActive) return [];
  // A version equal to the limit still shows the categories. If the CMS names no limit, it is
  // '0.0.0', so any later version gets an empty list.
  if (compareVersions(appVersion, config.maxVersionCategoriesActiveAndroid) > 0) return [];
  const found = await browserCms.fetchBrowserCategories();
  // `fetchBrowserCategories` returns an empty list both when the request fails and when no
  // category is enabled. Both count as not read, so that a failure isn't stored as a final answer.
  return found.length > 0 ? found : undefined;
}

interface Props {
  appVersion: string;
  /** False while a page covers the start page. Then no cards are rendered. */
  isVisible: boolean;
  /**
   * `type` is undefined for a category of the CMS, so the receiver must then rely on `card`.
   */
  onCallModal: (type: Card['type'], card: Card) => void;
}

export function CategoryCards({ appVersion, isVisible, onCallModal }: Props) {
  const { terms } = useTerms();
  const [categories, setCategories] = useState<readonly BrowserCategory[]>();
  // An empty list isn't missing. It means that the categories are switched off, and it ends the
  // fetching.
  const isMissing = categories === undefined;
  useEffect(() => {
    // `retryUntilRead` gets a function that reads this variable, so the cleanup below can change
    // the answer while a request is still running.
    let isWaiting = isVisible && isMissing;
    const read = async () => {
      const found = await fetchCategories(appVersion);
      if (found) setCategories(found);
      return found !== undefined;
    };
    // Fails if the version of the wallet can't be read. Then only the built-in cards are shown.
    retryUntilRead(read, () => isWaiting).catch(() => {});
    return () => {
      isWaiting = false;
    };
  }, [appVersion, isVisible, isMissing]);

  // Until the categories arrive, the two built-in cards stand alone. They come first, so later
  // categories don't move them.
  const cards = isVisible
    ? [...getDefaultCategories(terms), ...getCategoriesTranslations(categories ?? [], terms)]
    : [];
  // Cards alternate between the columns: of five cards, the left column gets places 0, 2 and 4,
  // and the right one gets 1 and 3. Built-in cards have no `id`, so their `type` serves as the
  // key.
  return (
    <>
      {isVisible && <Line />}
      <View style={styles.wrap}>
        {[0, 1].map((column) => (
          <View key={column} style={styles.column}>
            {cards.map((card, place) =>
              place % 2 === column ? (
                <CardItem
                  key={card.id ?? card.type}
                  title={card.title}
                  subtitle={card.subtitle}
                  icon={card.icon}
                  onPress={() => onCallModal(card.type, card)}
                />
              ) : null,
            )}
          </View>
        ))}
      </View>
    </>
  );
}

const Line = () => <View style={[styles.line, { backgroundColor: useTheme().theme.browser.cards.line }]} />;

interface CardItemProps {
  title: string;
  subtitle?: string | (() => string);
  icon: SitePicture;
  onPress: () => void;
}

function CardItem({ title, subtitle, icon, onPress }: CardItemProps) {
  const { border, background } = useTheme().theme.browser.cards;
  // Categories of the CMS have no subtitle and the history card has an empty one. The second line
  // is then left out.
  const text = typeof subtitle === 'function' ? subtitle() : subtitle;
  return (
    <Touchable onPress={onPress} style={[styles.card, { borderColor: border, backgroundColor: background }]}>
      <DappThumbnail images={[icon]} ImageComponent={Icon} />
      <View style={styles.texts}>
        <Text size="smaller" weight="bold" numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.7}>
          {title}
        </Text>
        {text ? (
          <Text size="tiny" numberOfLines={2} color="browser.cards.subtitle">
            {text}
          </Text>
        ) : null}
      </View>
    </Touchable>
  );
}

/**
 * Created once, outside the components. A component created during rendering would be a new type
 * each time, and React would mount the picture again.
 */
const Icon = pictureOf(32);

const styles = StyleSheet.create({
  line: { height: 1, marginHorizontal: 16 },
  wrap: { flexDirection: 'row', paddingVertical: 16, paddingHorizontal: 10 },
  column: { width: '50%', paddingHorizontal: 6, gap: 12 },
  card: {
    minHeight: 68,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderWidth: 1,
    borderRadius: 12,
    padding: 12,
  },
  texts: { flex: 1, gap: 2 },
});
