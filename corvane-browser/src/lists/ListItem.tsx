/*
 * Draws one entry of a list with a picture, a title and a line of detail. The `type` decides what
 * is added: a visit shows its time, a suggestion gets a button for editing, and a site of a
 * category shows its description and a wide picture. Voting depends on `vote` alone. The component
 * keeps no state, so a change has to come back through `item`.
 */
import { CVIcon, Text, Touchable } from '@ui/kit';
import dayjs from 'dayjs';
import { StyleSheet, View } from 'react-native';
import { CARD_TYPES } from '../base/constants';
import { useTerms } from '../base/contexts';
import { DappThumbnail, pictureOf } from '../startPage/DappThumbnail';
import type { SitePicture } from '../startPage/sitePicture';

/** An entry of a list: a visited page, a favourite, a suggestion, or a site of a category with its votes. */
export interface ListedSite {
  url: string;
  title?: string | null;
  description?: string | null;
  images?: readonly SitePicture[];
  favicons?: readonly (string | null)[];
  /**
   * Time of the visit. BrowserScene saves it as an ISO string in UTC, and dayjs shows it in local
   * time.
   */
  update_at?: string | null;
  count?: number;
  userVote?: boolean;
}

interface Props {
  item: ListedSite;
  /** A value of `CARD_TYPES`. Any other value means a site of a category. */
  type?: string;
  onPress: () => void;
  /** Shows the number of votes and the button to vote. */
  vote?: boolean;
  onVote?: () => void;
  votesWait?: boolean;
  /** Copies the URL of a suggestion into the URL field, where the user can change it. */
  onChange?: () => void;
  testID?: string;
}

export function ListItem({ item, type = '', onPress, vote, onVote, votesWait, onChange, testID }: Props) {
  const { get } = useTerms();
  const isSite = !Object.values<string>(CARD_TYPES).includes(type);
  // Second line of the row, and also the first substitute for a missing or blank title. A category
  // site with neither title nor description shows its URL as the title and has no second line.
  const detail = isSite ? item.description : item.url;
  // The vote and edit buttons are placed beside the pressable area, not inside it, so pressing
  // them doesn't open the entry as well.
  return (
    <View style={styles.row}>
      <Touchable onPress={onPress} testID={testID} style={styles.site}>
        <DappThumbnail
          images={item.images}
          favicons={item.favicons}
          ImageComponent={isSite ? WidePicture : undefined}
        />
        <View style={styles.texts}>
          <Text size="smaller" weight="bold" numberOfLines={1}>
            {item.title?.trim() || detail || item.url}
          </Text>
          {detail ? (
            <Text size="tiny" numberOfLines={1} color="browser.listModal.description">
              {detail}
            </Text>
          ) : null}
        </View>
        {type === CARD_TYPES.history && item.update_at ? (
          <Text size="tiny" color="browser.listModal.description">
            {dayjs(item.update_at).format('HH:mm:ss')}
          </Text>
        ) : null}
      </Touchable>
      {vote && <VoteControl item={item} onPress={onVote} disabled={votesWait} />}
      {type === CARD_TYPES.suggestions && (
        <Touchable
          aria-label={`${get('buttons.edit')} ${item.url}`}
          onPress={onChange}
          testID="browser-list-modal-edit-link"
          style={styles.control}
        >
          <View style={styles.towardsField}>
            <CVIcon name="transfer-angle-up" size={20} color="browser.listModal.description" />
          </View>
        </Touchable>
      )}
    </View>
  );
}

interface VoteProps {
  item: ListedSite;
  onPress?: () => void;
  disabled?: boolean;
}

/**
 * The colour and `aria-pressed` both follow `userVote`, so screen readers learn of the vote too.
 * The defaults make a site without vote data show 0 and no vote of the user.
 */
function VoteControl({ item: { title, count = 0, userVote = false }, onPress, disabled }: VoteProps) {
  const color = userVote ? 'browser.listModal.voteIconActive' : 'browser.listModal.voteIcon';
  return (
    <Touchable
      aria-label={`${title}: ${count}`}
      aria-pressed={userVote}
      disabled={disabled}
      onPress={onPress}
      style={styles.control}
    >
      <CVIcon name="vote" size={26} color={color} />
      <Text size="xsmall" color={color}>
        {count}
      </Text>
    </Touchable>
  );
}

/**
 * Created once, outside the components. A component type made during rendering would be new each
 * time, and React would mount the picture again on each render.
 */
const WidePicture = pictureOf(80, 56);

/**
 * The entry takes the width that the buttons leave. They fill the height of the row and are at
 * least 48 wide, which makes them easy to hit.
 */
const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  site: { flex: 1, height: '100%', flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 4 },
  control: { height: '100%', minWidth: 48, alignItems: 'center', justifyContent: 'center' },
  towardsField: { transform: [{ rotate: '-90deg' }] },
});
