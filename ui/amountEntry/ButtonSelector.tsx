import { useEffect, useEffectEvent, useState } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { DEFAULT_CURRENCY } from '@/config/constants';
import { t } from '@/i18n/translator';
import { OptionButton } from '../buttons';
import { Row, Text, Touchable } from '../kit';
import { resolveColor } from '../kit/colors';
import { type Color, useTheme } from '../theme';
import type { FontSizeStep } from '../tokens';

type Value = string | number;

interface Props<Item> {
  itemsList?: readonly Item[];
  /** The value that is selected at first. A change of this property, or of `currency`, selects this value again. */
  selectedItem?: Value;
  /**
   * Called with the chosen value. `refused` is true if the user pressed the display currency but the token has no
   * price. The selection doesn't change in this case.
   */
  onChange?: (value: Value, refused: boolean) => void;
  labelExtractor?: (item: Item) => string;
  valueExtractor?: (item: Item) => Value;
  /**
   * Price of the token. If the price is 0, the display currency can't be chosen. If the price is left out, every item
   * can be chosen.
   */
  price?: number;
  /** The item that is the display currency. */
  currency?: string;
  disabled?: boolean;
  /** Shows a "+" button after the items, with which the user chooses another currency. */
  allowChangeCurrency?: boolean;
  onOpenSelectCurrency?: () => void;
  selectedColor?: Color;
  unselectedColor?: Color;
  buttonBackground?: Color;
  buttonRadius?: number;
  xsmall?: boolean;
  buttonTextSize?: FontSizeStep;
  buttonGradientWidth?: number;
  buttonStyle?: StyleProp<ViewStyle>;
  paddingHorizontal?: number;
}

const itself = (item: unknown) => item as string;

/**
 * A row of options of which one is selected. Manages its own selection state and reports changes through `onChange`.
 */
export function ButtonSelector<Item>({
  itemsList = [],
  selectedItem,
  onChange,
  labelExtractor = itself,
  valueExtractor = itself,
  price,
  currency = DEFAULT_CURRENCY,
  disabled,
  allowChangeCurrency = false,
  onOpenSelectCurrency,
  selectedColor = 'components.buttonSelector.selectedText',
  unselectedColor = 'components.buttonSelector.unselectedText',
  buttonBackground,
  buttonRadius = 15,
  xsmall = true,
  buttonTextSize = 'xtiny',
  buttonGradientWidth,
  buttonStyle,
  paddingHorizontal = 16,
}: Props<Item>) {
  /** The properties that have last selected a value. */
  const [start, setStart] = useState({ selectedItem, currency });
  const [chosen, setChosen] = useState(selectedItem);
  if (start.selectedItem !== selectedItem || start.currency !== currency) {
    setStart({ selectedItem, currency });
    setChosen(selectedItem);
  }
  const plusColor = resolveColor(unselectedColor, useTheme());

  // `onChange` must not be a dependency. Parents pass a new function on each render, and each report would clear the
  // amount typed so far.
  const report = useEffectEvent((value: Value) => onChange?.(value, false));
  useEffect(() => {
    if (start.selectedItem !== undefined) report(start.selectedItem);
  }, [start]);

  function choose(value: Value) {
    if (price !== undefined && price <= 0 && value === currency) {
      if (selectedItem !== undefined) onChange?.(selectedItem, true);
      return;
    }
    setChosen(value);
    onChange?.(value, false);
  }

  return (
    <Row height={35} align="center" justify="center" role="radiogroup">
      {itemsList.map((item) => {
        const value = valueExtractor(item);
        const isChosen = value === chosen;
        return (
          <Touchable
            key={value}
            role="radio"
            aria-checked={isChosen}
            disabled={disabled}
            hitSlop={{ top: 12, bottom: 12 }}
            onPress={() => choose(value)}
            style={[{ flex: 0.2, paddingHorizontal }, buttonStyle]}
          >
            <OptionButton
              xsmall={xsmall}
              borderRadius={buttonRadius}
              background={buttonBackground}
              textSize={buttonTextSize}
              buttonGradientWidth={buttonGradientWidth}
              gradientBorders={isChosen}
              textColor={isChosen ? selectedColor : unselectedColor}
              testID={`button-selector-${value}`}
            >
              {labelExtractor(item)}
            </OptionButton>
          </Touchable>
        );
      })}
      {allowChangeCurrency && (
        <Touchable
          aria-label={t('buyCrypto.quoteOrder.choose')}
          disabled={disabled}
          hitSlop={12}
          onPress={onOpenSelectCurrency}
          style={[styles.plus, { borderColor: plusColor }]}
        >
          <Text size="small" color={unselectedColor}>
            +
          </Text>
        </Touchable>
      )}
    </Row>
  );
}

const styles = StyleSheet.create({
  plus: { width: 24, height: 24, borderWidth: 1, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
});
