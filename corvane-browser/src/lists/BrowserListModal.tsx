/*
 * Shows the visited pages, the favourites or the sites of a start page category as a list in a
 * modal. The `type` picks one of these lists. They share the row component and tell RowsList the
 * position of each row without measuring, so the row heights used for calculating and for drawing
 * have to agree. Choosing a row closes the modal first and opens the page after a pause. The
 * history is followed through a listener of its store, while votes come from the votes store and
 * are changed by dispatching to it.
 */
import { SyncButton as BrowserSyncButton } from '@ui/feedback';
import { IconButton } from '@ui/header';
import { Empty, SafeAreaView, Text } from '@ui/kit';
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { showAlert } from '@/platform/dialogs';
import { Modal } from '@/platform/navigation/Modal';
import { RowsList } from '@/platform/RowsList';
import { CARD_TYPES } from '../base/constants';
import { useTerms, useTheme } from '../base/contexts';
import { onBackgroundHandler } from '../base/device';
import { groupData } from '../base/formats';
import type { Card } from '../startPage/categories';
import { arrangeSites, loadVotes, toggleVote, type VotedSite } from '../startPage/votes';
import { useVotes, useVotesDispatch } from '../startPage/votesStore';
import { Bookmarks } from '../stores/bookmarks';
import { clearHistory, Store } from '../stores/history';
import type { StoredSite } from '../stores/sites';
import { type ListedSite, ListItem } from './ListItem';

/** @public */
export { BrowserSyncButton };

/** A card of the start page, or only a title if the list is opened from the menu. */
export type ListCategory = Pick<Card, 'title'> & Partial<Card>;

interface Props {
  isVisible: boolean;
  /** "history" or "bookmark". Any other value shows the sites of `category`. */
  type: string;
  category?: ListCategory;
  /** The wallet's main TRON address. The user's votes for sites are stored under this address. */
  mainAddress: string | null;
  onRequestOpen: (url: string) => void;
  onClose: () => void;
}

/** Milliseconds between closing the list and opening the chosen page. */
const CLOSE_TIME = 300;

export function BrowserListModal({ isVisible, onClose, onRequestOpen, ...list }: Props) {
  // Renders the rows only after the modal has opened, so that the opening animation runs smoothly.
  const [hasAppeared, setAppeared] = useState(false);
  // As an effect event, this sees the current `isVisible` and `onClose`, although the listener is
  // registered only once. The check of `isVisible` keeps a closed list from calling `onClose` when
  // the app goes to the background.
  const closeInBackground = useEffectEvent((state: string) => {
    if (isVisible && state.includes('background')) onClose();
  });
  useEffect(() => {
    const background = onBackgroundHandler((state) => closeInBackground(state));
    return () => background.removeListener();
  }, []);

  // Closes first, so that the list is out of the way when the parent gets the URL. The timer isn't
  // tied to this component, so the page opens even if the parent unmounts the list on closing.
  function open(url: string) {
    onClose();
    setTimeout(() => onRequestOpen(url), CLOSE_TIME);
  }
  return (
    <Modal
      aria-label={list.category?.title}
      visible={isVisible}
      transparent
      animationType="slide"
      supportedOrientations={['portrait', 'landscape']}
      onShow={() => setAppeared(true)}
      onRequestClose={onClose}
    >
      <SafeAreaView style={{ backgroundColor: useTheme().theme.browser.container.body }}>
        <List {...list} isReady={hasAppeared} onOpen={open} onClose={onClose} />
      </SafeAreaView>
    </Modal>
  );
}

interface ListProps extends Pick<Props, 'type' | 'category' | 'mainAddress'> {
  /**
   * Holds back only the rows. The title and the buttons are drawn at once.
   */
  isReady: boolean;
  onOpen: (url: string) => void;
  onClose: () => void;
}

function List({ type, category, mainAddress, isReady, onOpen, onClose }: ListProps) {
  const { get } = useTerms();
  const { votesLoading } = useVotes();

  // Nothing is deleted before the user confirms. The cancel button has no handler, so it just
  // dismisses the alert.
  const askToClear = () =>
    showAlert({
      title: get('history.clearHistory'),
      buttons: [{ text: get('history.cancel') }, { text: get('history.yes'), onPress: clearHistory }],
    });
  return (
    <>
      <View style={styles.header}>
        <Text size="medium" weight="bold" numberOfLines={1} style={styles.title}>
          {category?.title}
        </Text>
        {category?.vote && votesLoading && <BrowserSyncButton loading />}
        {type === CARD_TYPES.history && (
          <IconButton
            name="delete"
            size={22}
            padding={12}
            color="browser.icon"
            aria-label={get('buttons.clear')}
            onPress={askToClear}
          />
        )}
        <IconButton
          name="arrow-left"
          size={22}
          padding={12}
          color="browser.icon"
          aria-label={get('buttons.back')}
          onPress={onClose}
          testID="browser-list-modal-back-btn"
        />
      </View>
      {category?.description ? (
        <Text size="xsmall" numberOfLines={2} color="browser.listModal.description" style={styles.description}>
          {category.description}
        </Text>
      ) : null}
      {isReady && type === CARD_TYPES.history && <History onOpen={onOpen} />}
      {isReady && type === CARD_TYPES.bookmark && (
        <Sites type={type} sites={Bookmarks.all.records} onOpen={onOpen} height={SITE_ROW} />
      )}
      {isReady && type !== CARD_TYPES.history && type !== CARD_TYPES.bookmark && (
        <CategorySites category={category} mainAddress={mainAddress} onOpen={onOpen} />
      )}
    </>
  );
}

// --- History ---

const DAY_ROW = 40;
/**
 * Height of a visit or a favourite. The calculated positions and the drawn rows both take it from
 * here, which keeps them in step.
 */
const SITE_ROW = 68;

/**
 * A row without `visit` is the heading of a day, and one with it is a page visited on that day.
 * `top` is the distance from the start of the list. `place` counts the visits of a day from 0 and
 * is -1 for the heading.
 */
type HistoryRow = { top: number; day: string; visit?: ListedSite & { id: string }; place: number };

/** Lists the visits below their days. `end` is the height of all rows together. */
function historyRows(history: readonly StoredSite[]): { rows: HistoryRow[]; end: number } {
  let top = 0;
  // Returns the top of the new row and moves the sum to its lower end, so it has to be called in
  // display order. A day with two visits gets the tops 0, 40 and 108, and the next day starts at
  // 176.
  const add = (height: number) => {
    top += height;
    return top - height;
  };
  const rows = groupData(history).flatMap(({ day, data }): HistoryRow[] => [
    { top: add(DAY_ROW), day, place: -1 },
    ...data.map((visit, place) => ({ top: add(SITE_ROW), day, visit, place })),
  ]);
  return { rows, end: top };
}

function History({ onOpen }: Pick<ListProps, 'onOpen'>) {
  const { get } = useTerms();
  const [history, setHistory] = useState(() => Store.history);
  // React renders again only if the store supplies a different array, so a history changed in
  // place wouldn't show up here.
  useEffect(() => Store.historyListener(() => setHistory(Store.history)), []);
  // The rows are derived anew on each render, so they always fit the history in state. `end`
  // serves as the offset for an index behind the last row, which has no `top` of its own.
  const { rows, end } = historyRows(history);
  return (
    <RowsList
      data={rows}
      getItemLayout={(_, index) => ({
        index,
        offset: rows[index]?.top ?? end,
        length: rows[index]?.visit ? SITE_ROW : DAY_ROW,
      })}
      keyExtractor={({ day, visit }) => visit?.id ?? day}
      ListEmptyComponent={<Empty text={get('history.noHistory')} style={styles.empty} />}
      contentContainerStyle={styles.content}
      renderItem={({ item: { day, visit, place } }) =>
        visit ? (
          <Row height={SITE_ROW}>
            <ListItem
              item={visit}
              type={CARD_TYPES.history}
              onPress={() => onOpen(visit.url)}
              testID={`browser-history-item-${place}`}
            />
          </Row>
        ) : (
          <Text size="xsmall" weight="bold" color="browser.listModal.time" style={styles.day}>
            {day.toUpperCase()}
          </Text>
        )
      }
    />
  );
}

/**
 * Sets the height from outside. A row that grew with its content would push the following rows
 * away from their calculated positions.
 */
const Row = ({ height, children }: { height: number; children: ReactNode }) => (
  <View style={[styles.row, { height }]}>{children}</View>
);

// --- Favourites and categories ---

interface SitesProps<Site> extends Pick<ListProps, 'type' | 'onOpen'> {
  sites: readonly Site[];
  height: number;
  /**
   * Left out if the list has no voting. Otherwise it is called for each drawn row and supplies the
   * handler and the state of its vote button.
   */
  renderVote?: (site: Site) => { onVote: () => void; votesWait: boolean };
}

/**
 * Draws a list whose rows all have the same height, so a position is a plain multiplication: with
 * a height of 76, the row at index 3 starts at 228. The index is part of the key, so a URL may
 * occur twice.
 */
function Sites<Site extends ListedSite>({ type, sites, height, onOpen, renderVote }: SitesProps<Site>) {
  const { get } = useTerms();
  return (
    <RowsList
      data={sites as Site[]}
      getItemLayout={(_, index) => ({ index, offset: index * height, length: height })}
      keyExtractor={({ url }, index) => `${index}-${url}`}
      ListEmptyComponent={<Empty text={get('bookmark.noFavorites')} style={styles.empty} />}
      contentContainerStyle={styles.content}
      renderItem={({ item, index }) => {
        // Undefined without voting, and then `vote` below is false and the row has no vote button.
        const voting = renderVote?.(item);
        return (
          <Row height={height}>
            <ListItem
              item={item}
              type={type}
              onPress={() => onOpen(item.url)}
              vote={voting !== undefined}
              onVote={voting?.onVote}
              votesWait={voting?.votesWait}
              testID={`browser-favorite-item-${index}`}
            />
          </Row>
        );
      }}
    />
  );
}

const CATEGORY_ROW = 76;

/**
 * Shows the sites of a category in an arrangement that is kept in state and replaced when the
 * votes change. For a new arrangement, arrangeSites gets the sites on screen as its first
 * argument, and an empty list the first time.
 */
function CategorySites({ category, mainAddress, onOpen }: Pick<ListProps, 'category' | 'mainAddress' | 'onOpen'>) {
  const votes = useVotes();
  const dispatch = useVotesDispatch();
  const { allVotes, userVotes, votesLoading, votesDisabled } = votes;
  const websites = category?.websites ?? [];
  // `of` holds the two vote lists from which `sites` was arranged. They are compared by identity.
  const [shown, setShown] = useState<{ sites: VotedSite[]; of: readonly unknown[] }>(() => ({
    sites: arrangeSites([], websites, votes),
    of: [allVotes, userVotes],
  }));
  // Setting the state during rendering makes React render again at once, before the old
  // arrangement is drawn with the new votes. Storing the new lists in `of` ends this after one
  // round. Without that, React would stop with an error about too many renders.
  if (shown.of[0] !== allVotes || shown.of[1] !== userVotes) {
    setShown({ sites: arrangeSites(shown.sites, websites, votes), of: [allVotes, userVotes] });
  }

  // Null if the category has no voting or the wallet has no address. This one value switches off
  // both the loading of votes and the vote buttons.
  const voter = category?.vote ? mainAddress : null;
  const hasVotes = allVotes.length > 0;
  // Votes are loaded only while the store has none, so a second category reuses them. The
  // dependency is a boolean instead of the list, so a load that brings no votes doesn't start
  // another one.
  useEffect(() => {
    if (voter && !hasVotes) void dispatch(loadVotes(voter));
  }, [voter, hasVotes, dispatch]);
  const renderVote = ({ websiteId }: VotedSite) => ({
    onVote: () => void (voter && dispatch(toggleVote(websiteId, voter))),
    votesWait: votesLoading || votesDisabled,
  });
  return (
    <Sites
      type=""
      sites={shown.sites}
      height={CATEGORY_ROW}
      onOpen={onOpen}
      renderVote={voter ? renderVote : undefined}
    />
  );
}

/**
 * The content has no padding at the top, because that would shift the rows against their
 * calculated offsets. The day heading takes its height from the constant used in the calculation.
 */
const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', height: 60, paddingLeft: 16, paddingRight: 4 },
  title: { flex: 1 },
  description: { paddingHorizontal: 16, paddingBottom: 8 },
  content: { paddingBottom: 16 },
  day: { height: DAY_ROW, paddingTop: 16, paddingHorizontal: 16 },
  row: { paddingHorizontal: 16 },
  empty: { paddingTop: 48 },
});
