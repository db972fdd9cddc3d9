/*
 * Collects the reasons for a rating and a free text, then hands both to the parent. The options
 * are translated once when the step appears, and from then on the translated label is what
 * identifies an option. The parent decides what follows the sending; this step only shows that it
 * is under way. Text and choices live in local state, so they are lost when the parent unmounts
 * this step to go back.
 */
import { OptionButton } from '@ui/buttons';
import { DescriptionInput } from '@ui/inputs';
import { useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translator';
import { Card, MainButton, TextButton } from './parts';

const OPTIONS: readonly TextKey[] = [
  'review.reason.optionOne',
  'review.reason.optionTwo',
  'review.reason.optionThree',
  'review.reason.optionFour',
  'review.reason.optionFive',
  'review.reason.optionSix',
];

interface Props {
  /** `reasons` contains the labels of the chosen options, translated into the user's language. */
  onSubmitReview: (description: string, reasons: readonly string[]) => Promise<void>;
  onBack: () => void;
}

export function Reason({ onSubmitReview, onBack }: Props) {
  const [description, setDescription] = useState('');
  const [opt, setOpt] = useState(() => OPTIONS.map((key) => ({ name: t(key), selected: false })));
  const [isSending, setSending] = useState(false);

  // Flips the option with this label and leaves the others as they are. The labels must differ
  // within a language, since two equal ones would flip together and share a React key.
  const toggle = (name: string) =>
    setOpt((before) => before.map((one) => (one.name === name ? { name, selected: !one.selected } : one)));

  // The reasons keep the order of `OPTIONS`, not that of the taps: choosing the fourth and then
  // the second sends the second label first. With nothing chosen, the list is empty.
  async function submit() {
    Keyboard.dismiss();
    setSending(true);
    await onSubmitReview(
      description,
      opt.filter(({ selected }) => selected).map(({ name }) => name),
    );
    setSending(false);
  }

  return (
    <Card title={t('review.reason.title')} subtitle={t('review.reason.subtitle')}>
      <View style={styles.options}>
        {opt.map(({ name, selected }) => (
          <View key={name} style={styles.option}>
            <OptionButton
              gradientBorders={selected}
              buttonGradientWidth={1}
              textSize="xsmall"
              testID={`button-selector-${name}`}
              onPress={() => toggle(name)}
            >
              {name.toUpperCase()}
            </OptionButton>
          </View>
        ))}
      </View>
      <DescriptionInput
        label={t('review.reason.tellUs')}
        placeholder={t('review.reason.textPlaceholder')}
        value={description}
        onChangeText={setDescription}
        height={120}
        maxLength={500}
      />
      <MainButton text={t('review.reason.nextButton')} loading={isSending} onPress={submit} />
      <TextButton text={t('review.reason.back')} testID="review-back" onPress={onBack} />
    </Card>
  );
}

const styles = StyleSheet.create({
  options: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  option: { flexGrow: 1, minWidth: 71 },
});
