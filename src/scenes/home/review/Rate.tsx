/*
 * Asks for a star rating and shows the picture that belongs to the chosen star. The choice goes to
 * the parent at once through `onRating`, and the main button then only signals that the user wants
 * to go on. `ReviewModal` mounts this step anew when the user comes back from the reasons, so a
 * star has to be chosen again.
 */
import { Img } from '@ui/kit';
import { StarRating } from '@ui/lists';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import one from '@/assets/pictures/voto-1.svg';
import two from '@/assets/pictures/voto-2.svg';
import three from '@/assets/pictures/voto-3.svg';
import four from '@/assets/pictures/voto-4.svg';
import five from '@/assets/pictures/voto-5.svg';
import { t } from '@/i18n/translator';
import { Card, MainButton, TextButton } from './parts';

/**
 * Indexed by the chosen star, so the order matters: index 0 shows `one`, index 4 shows `five`.
 */
const FACES = [one, two, three, four, five];

interface Props {
  onClose: () => void;
  /** Called with the index of the chosen star: 0 for one star, 4 for five stars. */
  onRating: (rate: number) => void;
  onBtnPress: () => void;
}

export function Rate({ onClose, onRating, onBtnPress }: Props) {
  // Undefined until a star is chosen. Compare it with undefined, not by truthiness, because one
  // star is 0.
  const [rate, setRate] = useState<number>();
  function choose(rank: number) {
    setRate(rank);
    onRating(rank);
  }
  return (
    <Card
      title={t('review.rate.title')}
      subtitle={t('review.rate.subtitle')}
      picture={
        <View style={styles.face}>{rate !== undefined && <Img source={FACES[rate]} width={120} height={120} />}</View>
      }
    >
      <View style={styles.stars}>
        <StarRating size={36} color="components.review.stars" onRating={choose} />
      </View>
      <MainButton text={t('review.rate.nextButton')} disabled={rate === undefined} onPress={onBtnPress} />
      <TextButton text={t('review.rate.close')} testID="review-close" onPress={onClose} />
    </Card>
  );
}

const styles = StyleSheet.create({
  face: { position: 'absolute', top: -35, right: -8, pointerEvents: 'none' },
  stars: { alignItems: 'center', marginVertical: 4 },
});
