import { ButtonWrapper, CVIcon } from '@ui/kit';

interface Props {
  onPress: () => void;
  testSkipBtn?: string;
}

/** Past this step, in the header. */
export const SkipArrowButton = ({ onPress, testSkipBtn }: Props) => (
  <ButtonWrapper onPress={onPress} testID={testSkipBtn}>
    <CVIcon name="arrow-right" size={21} />
  </ButtonWrapper>
);
