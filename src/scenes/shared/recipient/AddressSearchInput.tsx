/** Text field for a recipient's address. Shows the recipient instead of the field once one is chosen. */
import { FadeIn } from '@ui/feedback';
import { IconButton } from '@ui/header';
import { InputWrapper, Label, LabelWrapper, TextInput, Wrapper } from '@ui/inputs';
import { Text } from '@ui/kit';
import { useActiveBorder } from '@ui/kit/useActiveBorder';
import { WholeAddress } from '@ui/sendSummary';
import type { Color } from '@ui/theme';
import type { CoinId } from '@wallet-sdk/coins';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { deviceOS } from '@/platform/device';
import { AccountHelpers } from '@/wallet/accountHelpers';
import { walletSdk } from '@/wallet/sdk';

interface Recipient {
  address: string;
  name?: string | null;
}

interface Props {
  family: CoinId;
  label?: string;
  placeholder?: string;
  /** The chosen recipient. Stays visible until the user clears it, even if `value` becomes null in the meantime. */
  value?: Recipient | null;
  /**
   * Called with the text as soon as it is a valid address. A text that contains "@" is a search for a contact's name:
   * `onSearch` is then called when the user stops typing.
   */
  onSearch: (text: string) => void;
  /**
   * Called with true when the user stops typing and the text isn't an address, and with false when the text changes.
   */
  onMistype?: (isMistyped: boolean) => void;
  onClear?: () => void;
  /** Time without typing after which the user counts as having stopped, in milliseconds. */
  delay?: number;
  /** If true, the user can't clear the recipient. The clear button then calls `onSetTooltipVisible`. */
  disabled?: boolean;
  onSetTooltipVisible?: () => void;
  editable?: boolean;
  testID?: string;
  borderColor?: Color;
  labelWrapperColor?: Color;
}

const isSame = (one?: Recipient | null, other?: Recipient | null) =>
  one?.address === other?.address && one?.name === other?.name;

export function AddressSearchInput({
  family,
  label,
  placeholder,
  value,
  onSearch,
  onMistype,
  onClear,
  delay = 800,
  disabled = false,
  onSetTooltipVisible,
  editable = true,
  testID = 'send-search-input',
  borderColor = 'common.borderColor',
  labelWrapperColor = 'common.background',
}: Props) {
  const { border, handlers } = useActiveBorder();
  const name = label || placeholder;

  const [contact, setContact] = useState(value);
  const [lastValue, setLastValue] = useState(value);
  if (!isSame(value, lastValue)) {
    setLastValue(value);
    if (value) setContact(value);
  }

  function clear() {
    setContact(null);
    onClear?.();
  }

  return (
    <Wrapper>
      {label ? (
        <LabelWrapper background={labelWrapperColor}>
          <Label>{label}</Label>
        </LabelWrapper>
      ) : null}
      <InputWrapper borderColor={borderColor} style={contact ? null : border}>
        {contact ? (
          <FadeIn key="chosen" style={styles.chosen}>
            <View role="group" aria-label={name} testID={testID} style={styles.recipient}>
              {contact.name ? (
                <Text size="smaller" numberOfLines={1}>
                  {contact.name}
                </Text>
              ) : null}
              <WholeAddress address={contact.address} />
            </View>
            <IconButton
              name="close"
              size={20}
              color="common.icon"
              padding={12}
              aria-label={t('votes.voteModal.clear')}
              onPress={disabled ? onSetTooltipVisible : clear}
            />
          </FadeIn>
        ) : (
          <FadeIn key="empty" style={styles.content}>
            <AddressField
              family={family}
              placeholder={placeholder}
              onSearch={onSearch}
              onMistype={onMistype}
              delay={delay}
              editable={editable}
              testID={testID}
              name={name}
              handlers={handlers}
            />
          </FadeIn>
        )}
      </InputWrapper>
    </Wrapper>
  );
}

interface FieldProps
  extends Pick<Props, 'family' | 'placeholder' | 'onSearch' | 'onMistype' | 'delay' | 'editable' | 'testID'> {
  /** Name for screen readers. */
  name?: string;
  handlers: ReturnType<typeof useActiveBorder>['handlers'];
}

/** The text field. Unmounting it clears the text and cancels a pending call of `onSearch` or `onMistype`. */
function AddressField({
  family,
  placeholder,
  onSearch,
  onMistype,
  delay,
  editable,
  testID,
  name,
  handlers,
}: FieldProps) {
  const [typed, setTyped] = useState('');
  const report = useEffectEvent(onSearch);
  const reportMistype = useEffectEvent((isMistyped: boolean) => onMistype?.(isMistyped));

  useEffect(() => {
    reportMistype(false);
    if (!typed.trim()) return;
    let isLatest = true;
    let timer: ReturnType<typeof setTimeout>;
    const address = AccountHelpers.formatAddress(typed.trim(), family);
    void walletSdk
      .validateAddress(family, address)
      .catch(() => false)
      .then((isValid) => {
        if (!isLatest) return;
        if (isValid) report(address);
        else timer = setTimeout(() => (typed.includes('@') ? report(typed) : reportMistype(true)), delay);
      });
    return () => {
      isLatest = false;
      clearTimeout(timer);
    };
  }, [typed, family, delay]);

  return (
    <TextInput
      {...handlers}
      aria-label={name}
      testID={testID}
      font="light"
      placeholder={placeholder}
      editable={editable}
      onChangeText={setTyped}
      autoCorrect={false}
      autoCapitalize="none"
      keyboardAppearance="dark"
      underlineColorAndroid="transparent"
    />
  );
}

const styles = StyleSheet.create({
  content: { flex: 1, flexDirection: 'row', alignItems: 'center', height: deviceOS === 'android' ? 50 : 45 },
  chosen: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  /** A long name is cut off, but the address is always shown in full. */
  recipient: { flex: 1, gap: 4, paddingVertical: 8, paddingLeft: 8 },
});
