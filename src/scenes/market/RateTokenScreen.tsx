/** Lets the user give a token one to five stars in each category. A rating can be changed after ten days. */
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { Row, SafeAreaView, Text, TokenImage } from '@ui/kit';
import { getDaysTo } from '@ui/lists';
import type { CategoryRate } from '@wallet-sdk';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import noImage from '@/assets/pictures/zel-no-image.svg';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { showToast } from '@/platform/toast';
import type { AddressRating } from '@/store/slices/tokenInfo';
import { useAppSelector } from '@/store/store';
import { isUrl } from '@/utils/texts';
import { useClock } from '../shared/useClock';
import { RatingList } from './RatingList';
import { nextRatingTime } from './rules';

/**
 * The callback comes along with the data when the screen is opened: `TokenInfoTab` passes one that
 * dispatches `sendRateToken`.
 */
interface Props extends ScreenProps {
  /** The user's previous rating. */
  data: AddressRating;
  /** Saves the rating, then calls `done`. */
  onConfirm: (categories: CategoryRate[], done: () => void) => void;
}

/**
 * Edits a local copy of the ratings and sends it as a whole on confirmation. Progress and failure
 * of the sending are read from the `tokenInfo` slice, not from `onConfirm`, which returns nothing.
 * `TokenInfoTab` opens this screen only for a rating with at least one category, so the list has
 * rows to show.
 */
export default function RateTokenScreen({ data, onConfirm, goBack }: Props) {
  const { selectedAsset } = useAppSelector((state) => state.assetControl);
  const { voteLoading, voteError } = useAppSelector((state) => state.tokenInfo);
  const [rates, setRates] = useState<readonly CategoryRate[]>(data.categories ?? []);
  const [isSent, setSent] = useState(false);
  // Compares references, not stars. The state starts as the very array in `data`, and each rating
  // maps it to a new one, so changing a star and then changing it back still counts as a change.
  // Copying the array on initialisation would enable the button from the start.
  const isChanged = rates !== data.categories;
  // Null means that the user may rate now, as a null from `nextRatingTime` passes through `&&`.
  // Any other value locks both the stars and the button, and is shown as the time left.
  const waitingTime = useClock(() => {
    const next = nextRatingTime(data.updatedAt);
    return next && getDaysTo(next);
  });
  const icon = selectedAsset.get('icon');

  // `isSent` is set first, because `voteError` lives in the store and may stem from an earlier
  // attempt; the message stays hidden until this screen has sent something. The screen closes only
  // in the `done` callback, so while that hasn't been called, the user keeps the chosen stars and
  // can try again. The list is copied because `onConfirm` expects a mutable array.
  function send() {
    setSent(true);
    onConfirm([...rates], () => {
      void goBack();
      showToast(t('balance.tokenInfo.voteSaved'));
    });
  }

  return (
    <SafeAreaView>
      <NavigationHeader title={t('balance.tokenInfo.ratingTitle')} onBack={goBack} />
      <ScrollView contentContainerStyle={styles.content}>
        <Text size="smaller" font="regular" lineHeight={20}>
          {t('balance.tokenInfo.aboutRating')}
        </Text>
        <Row align="center" style={styles.token}>
          <TokenImage
            source={isUrl(icon) ? { uri: icon } : noImage}
            sourceFamily={selectedAsset.get('familyIcon') ?? undefined}
            testID="balance-token-image"
          />
          <Text>{selectedAsset.get('abbr')}</Text>
        </Row>
        <RatingList
          ratings={rates.map(({ id, rate }) => ({ name: id, stars: rate }))}
          disabled={waitingTime !== null}
          onRating={(name, rate) => setRates((list) => list.map((one) => (one.id === name ? { ...one, rate } : one)))}
        />
      </ScrollView>
      <View style={styles.actions}>
        <GradientButton
          text={t(data.updatedAt ? 'balance.tokenInfo.saveChanges' : 'balance.tokenInfo.confirmRate')}
          disabled={waitingTime !== null || !isChanged}
          loading={voteLoading}
          onPress={send}
          testID="confirm-rate-btn"
        />
        {waitingTime && (
          <Text align="center" size="smaller">
            {`${waitingTime} ${t('balance.tokenInfo.toVoteAgain')}`}
          </Text>
        )}
        {isSent && voteError && (
          <Text role="alert" align="center" size="smaller" color="common.errorText">
            {t('balance.tokenInfo.voteError')}
          </Text>
        )}
      </View>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  content: { padding: 16, gap: 16 },
  actions: { padding: 16, gap: 16 },
  token: { gap: 16, marginVertical: 16 },
});
