/*
 * Shows the sites visited last as a row of tiles, or nothing if there are none. `useRecentSites`
 * reads them from the history store and reads them again when the store calls its listener.
 * `withKnownPicture` then replaces the pictures of sites that match an entry of `dapps`, and a tap
 * on a `Tile` passes the site's URL to `onSubmit`.
 */
import { Text, Touchable } from '@ui/kit';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useScreenSize } from '@/platform/screen';
import { useTerms, useTheme } from '../base/contexts';
import { adjustScreen } from '../base/device';
import { Store } from '../stores/history';
import type { StoredSite } from '../stores/sites';
import { DappThumbnail } from './DappThumbnail';

/** A site for which the app has a picture. */
export interface KnownDapp {
  title?: string;
  thumbnail: string;
}

interface Props {
  dapps?: readonly KnownDapp[];
  onSubmit: (url: string) => void;
}

/**
 * Both the number of sites read and the number of places drawn. After a visit to a single site,
 * two empty frames follow its tile.
 */
const TILES = 3;

/**
 * Matches by name, ignoring case: a known title "Swap" fits a visit titled "MySwap" or a URL that
 * contains "swap". The first match in `dapps` wins. The visit itself isn't changed, because a
 * match returns a copy.
 */
function withKnownPicture(visit: StoredSite, dapps: readonly KnownDapp[]): StoredSite {
  const { title, url } = visit;
  if (!title || !url) return visit;
  const known = dapps.find(({ title: name }) => {
    // An empty name must be ruled out, because every text includes the empty string and the entry
    // would match each visit.
    const wanted = name?.toLowerCase();
    return wanted && [title, url].some((text) => text.toLowerCase().includes(wanted));
  });
  // The thumbnail becomes the only image. If it is a GIF or SVG file, `choosePicture` still
  // prefers the site's icons.
  return known ? { ...visit, images: [known.thumbnail] } : visit;
}

const readRecentSites = () => Store.latestOfHosts(TILES);

/** The sites visited last, newest first. */
function useRecentSites() {
  const [sites, setSites] = useState(readRecentSites);
  // The value that `historyListener` returns becomes the cleanup of the effect. The empty list of
  // dependencies keeps it to one registration per mount.
  useEffect(() => Store.historyListener(() => setSites(readRecentSites())), []);
  return sites;
}

export function RecentsSection({ dapps = [], onSubmit }: Props) {
  const { get } = useTerms();
  const sites = useRecentSites().map((visit) => withKnownPicture(visit, dapps));
  if (sites.length === 0) return null;
  return (
    <View style={styles.section}>
      <Text size="small" weight="500" color="browser.home.sectionText">
        {get('sections.recents.title')}
      </Text>
      <View style={styles.row}>
        {Array.from({ length: TILES }, (_, place) => (
          <Tile key={sites[place]?.id ?? place} site={sites[place]} onSubmit={onSubmit} place={place} />
        ))}
      </View>
    </View>
  );
}

/** Minimum font size of the captions. Smaller text can't be read. */
const SMALLEST_TEXT = 10;
/**
 * Height added below the picture for the caption, the gap and the top padding. A picture of 50
 * with a padding of 10 gives a tile 105 high.
 */
const CAPTION = 45;

/** Shows a recent site, or an empty frame that keeps the place in the row. */
function Tile({ site, onSubmit, place }: { site?: StoredSite; place: number; onSubmit: Props['onSubmit'] }) {
  const { border } = useTheme().theme.browser.cards;
  const { itemWrapSize, btnImageSize, btnImagePadding, recentsTextSize } = adjustScreen(useScreenSize().height);
  const picture = { width: btnImageSize, height: btnImageSize, marginTop: btnImagePadding / 2 };
  const tile = [styles.tile, { width: itemWrapSize, height: btnImageSize + btnImagePadding + CAPTION }];
  // The frame has the same outer size as a filled tile, so the row keeps its spacing with fewer
  // than three sites.
  if (!site) {
    return (
      <View style={tile}>
        <View style={[styles.picture, picture, styles.empty, { borderColor: border }]} />
      </View>
    );
  }
  // Serves as the label for screen readers in its original case, and as the caption in capitals.
  const name = site.title || site.url;
  return (
    <Touchable
      aria-label={name}
      testID={`browser-recents-dapp-0-${place}`}
      onPress={() => onSubmit(site.url)}
      style={tile}
    >
      <View style={[styles.picture, picture]}>
        <DappThumbnail images={site.images} favicons={site.favicons} />
      </View>
      <Text
        align="center"
        numberOfLines={2}
        color="browser.home.sectionText"
        style={{ fontSize: Math.max(recentsTextSize, SMALLEST_TEXT) }}
      >
        {name.toUpperCase()}
      </Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  section: { paddingHorizontal: 16, paddingBottom: 8 },
  row: { maxWidth: 430, flexDirection: 'row', justifyContent: 'space-between' },
  tile: { alignItems: 'center', gap: 6, paddingTop: 8 },
  picture: { alignItems: 'center', justifyContent: 'center' },
  empty: { borderWidth: 1, borderRadius: 8 },
});
