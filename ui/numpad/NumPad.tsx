/** The keypad on which PINs and amounts are typed. Reports each key to the caller, which keeps the digits. */

import { type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/translator';
import { onTypedKey } from '@/platform/typedKeys';
import { CVIcon, Touchable } from '../kit';
import { useTheme } from '../theme';

interface Props {
  /** Called with the pressed key: a digit or ".". */
  onChange: (key: string) => void;
  onDelete: () => void;
  /** Called when backspace is held down. */
  onClear?: () => void;
  hasDot?: boolean;
  disabledDotButton?: boolean;
  disabled?: boolean;
  /** Whether the backspace key takes touches. The other keys always do. */
  pointerEvents?: 'auto' | 'none' | 'box-none';
  /** Height of one key. */
  height?: number;
  heightContainer?: number;
  testContainer?: string;
}

/**
 * Handler for holding backspace when there is no `onClear`. Without any handler, releasing a held key would count as a
 * tap and delete a digit.
 */
const doNothing = () => {};

/** Space around each key. Touches there count as touches of the key. */
const MARGIN = 4;

const DIGIT_ROWS = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
];

export function NumPad({
  onChange,
  onDelete,
  onClear,
  hasDot = false,
  disabledDotButton = false,
  disabled = false,
  pointerEvents = 'auto',
  height = 52,
  heightContainer = 242,
  testContainer,
}: Props) {
  const pad = useRef<View>(null);
  const dotDisabled = disabled || disabledDotButton;

  useEffect(() => {
    if (disabled || !pad.current) return;
    return onTypedKey(pad.current, (key) => {
      if (/^\d$/.test(key)) onChange(key);
      else if ((key === '.' || key === ',') && hasDot && !dotDisabled) onChange('.');
      else if (key === 'Backspace' && pointerEvents !== 'none') onDelete();
      else if (key === 'Delete') onClear?.();
    });
  });

  const digit = (label: string) => (
    <Key key={label} label={label} name={label} height={height} disabled={disabled} onPress={() => onChange(label)} />
  );

  return (
    <View ref={pad} style={[styles.container, { height: heightContainer }]} testID={testContainer}>
      {DIGIT_ROWS.map((row) => (
        <View key={row[0]} style={styles.row}>
          {row.map(digit)}
        </View>
      ))}
      <View style={styles.row}>
        {hasDot ? (
          <Key label="." name="dot" height={height} disabled={dotDisabled} onPress={() => onChange('.')} />
        ) : (
          <View style={[styles.key, styles.blank, { height }]} />
        )}
        {digit('0')}
        <Key
          label={
            <CVIcon
              name="backspace"
              size={24}
              color={disabled ? 'components.pinModal.keyDisabled' : 'common.quietText'}
            />
          }
          name="backspace"
          spokenName={t('settings.addressBook.shared.delete')}
          height={height}
          disabled={disabled}
          pointerEvents={pointerEvents}
          onPress={onDelete}
          onLongPress={onClear ?? doNothing}
        />
      </View>
    </View>
  );
}

interface KeyProps {
  label: ReactNode;
  /** Last part of the key's test id. */
  name: string;
  /** Name for screen readers, needed if the label is an icon. */
  spokenName?: string;
  height: number;
  disabled: boolean;
  pointerEvents?: 'auto' | 'none' | 'box-none';
  onPress: () => void;
  onLongPress?: () => void;
}

function Key({ label, name, spokenName, height, disabled, pointerEvents, onPress, onLongPress }: KeyProps) {
  const { common, components } = useTheme();
  const { keyDisabled } = components.pinModal;
  return (
    <Touchable
      aria-label={spokenName}
      testID={`pin-pad-button-${name}`}
      hitSlop={MARGIN}
      disabled={disabled}
      onPress={onPress}
      onLongPress={onLongPress}
      style={[styles.key, { height, pointerEvents, borderColor: disabled ? keyDisabled : common.borderColor }]}
    >
      {typeof label === 'string' ? (
        <Text style={[styles.label, { color: disabled ? keyDisabled : common.quietText }]}>{label}</Text>
      ) : (
        label
      )}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  container: { flexDirection: 'row', flexWrap: 'wrap', margin: 10 },
  row: { flexDirection: 'row', width: '100%', alignItems: 'center', justifyContent: 'space-evenly' },
  key: {
    alignItems: 'center',
    justifyContent: 'center',
    flexGrow: 1,
    flexShrink: 0,
    flexBasis: '30%',
    margin: MARGIN,
    borderRadius: 25,
    borderWidth: 1,
  },
  blank: { borderWidth: 0 },
  label: { fontFamily: 'Rubik-Regular', fontSize: 16, lineHeight: 24 },
});
