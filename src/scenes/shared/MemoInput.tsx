/** Text field for a memo or destination tag. */
import { LabeledTextInput } from '@ui/inputs';
import { CVIcon, HorizontalSpacer, Row, Text, Touchable } from '@ui/kit';
import { t } from '@/i18n/translator';
import { IconSquareButton } from './IconSquareButton';

interface Props {
  value: string;
  onChangeInput: (text: string) => void;
  onPaste: () => void;
  /** Called when the user presses the info button, which explains what the field is for. */
  onHandleClickInfo: () => void;
  label: string;
  placeholder: string;
  testID: string;
  /** Error message below the field. Empty if the memo is valid. */
  memoError: string;
  /** Hint below the field. */
  inputMessage: string;
}

export const MemoInput = ({
  value,
  onChangeInput,
  onPaste,
  onHandleClickInfo,
  label,
  placeholder,
  testID,
  memoError,
  inputMessage,
}: Props) => (
  <>
    <LabeledTextInput
      label={label}
      placeholder={placeholder}
      value={value}
      onChangeText={onChangeInput}
      testID={testID}
      rightContent={() => (
        <Row align="center">
          <Touchable aria-label={t('send.step2.memoInfoAlert.title')} hitSlop={8} onPress={onHandleClickInfo}>
            <CVIcon name="info-ballon" size={24} color="common.quietText" />
          </Touchable>
          <HorizontalSpacer />
          <IconSquareButton icon="copy" aria-label={t('buttons.paste')} testID="paste-memo-button" onPress={onPaste} />
        </Row>
      )}
    />
    <Text size="tiny" lineHeight={16} color="send.rightButton">
      {inputMessage}
    </Text>
    {memoError ? (
      <Text role="alert" size="tiny" lineHeight={16} color="common.errorText">
        {memoError}
      </Text>
    ) : null}
  </>
);
