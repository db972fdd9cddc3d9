import { formatNumber, UNKNOWN_AMOUNT } from '@/utils/amounts';
import { HorizontalSpacer, Row, Text, TokenImage } from '../kit';

interface Props {
  /** Balance of the token. */
  value?: string | number;
  /** True while the balance hasn't been fetched. */
  isUnknown?: boolean;
  precision?: number;
  /** URL of the token's picture. */
  icon?: string;
  name?: string;
  /** Label before the balance. */
  text?: string;
  /** Shown if there is no `name`. */
  placeholder?: string;
  testID?: string;
}

/** Shows a token and its balance. Despite its name, it can't be pressed. */
export const SelectTokenButton = ({
  value = 0,
  isUnknown = false,
  precision = 6,
  icon = '',
  name = '',
  text,
  placeholder,
  testID,
}: Props) => (
  <Row
    testID={testID}
    align="center"
    borderWidth={1}
    borderColor="common.borderColor"
    borderRadius={8}
    margin={15}
    padding={name ? 10 : 14}
  >
    <Row flex={0.4} align="center">
      {name ? (
        <>
          <TokenImage source={icon} width={28} height={28} />
          <HorizontalSpacer />
          <Text numberOfLines={1} style={{ flexShrink: 1 }}>
            {name}
          </Text>
        </>
      ) : (
        <Text numberOfLines={1} color="common.quietText">
          {placeholder}
        </Text>
      )}
    </Row>
    {name ? (
      <Row flex={0.6} align="center" justify="flex-end">
        <Text size="button" marginRight="average" color="components.selectToken.name">
          {text}
        </Text>
        <Text
          size="button"
          marginRight="average"
          numberOfLines={1}
          adjustsFontSizeToFit
          minimumFontScale={0.1}
          style={{ flexShrink: 1 }}
        >
          {isUnknown ? UNKNOWN_AMOUNT : formatNumber(value, true, precision)}
        </Text>
      </Row>
    ) : null}
  </Row>
);
