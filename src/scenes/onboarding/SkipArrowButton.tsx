import { ButtonWrapper, CVIcon } from '@ui/kit';
import { t } from '@/i18n/translator';

interface Props {
  onPress: () => void;
  testSkipBtn?: string;
}

/** Button in the header that skips the current set-up step. */
export const SkipArrowButton = ({ onPress, testSkipBtn }: Props) => (
  <ButtonWrapper aria-label={t('buttons.skip')} onPress={onPress} testID={testSkipBtn}>
    <CVIcon name="arrow-right" size={21} />
  </ButtonWrapper>
);
