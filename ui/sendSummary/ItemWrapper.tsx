import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { Row, Text, View } from '../kit';
import type { Color } from '../theme';

export interface ItemWrapperProps {
  /** A text, or an element that is shown as it is. */
  label?: ReactNode;
  value?: string | number;
  children?: ReactNode;
  background?: Color;
  labelColor?: Color;
  labelTransform?: TextStyle['textTransform'];
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/** A row of a summary: a label, and its value at the right. */
export const ItemWrapper = ({
  label,
  value,
  children,
  background = 'components.itemWrapper.background',
  labelColor = 'components.itemWrapper.labelColor',
  labelTransform = 'none',
  style,
  testID,
}: ItemWrapperProps) => (
  <View testID={testID} background={background} borderRadius={4} style={[styles.card, style]}>
    <Row>
      {typeof label === 'string' ? (
        <Text size="mediumTiny" color={labelColor} textTransform={labelTransform}>
          {label}
        </Text>
      ) : (
        label
      )}
    </Row>
    {value ? (
      <Row justify="flex-end">
        <Text size="xsmall" align="right" color="components.itemWrapper.textColor" style={styles.value}>
          {value}
        </Text>
      </Row>
    ) : null}
    {children ? <Row justify="flex-end">{children}</Row> : null}
  </View>
);

const styles = StyleSheet.create({
  card: { paddingTop: 10, paddingHorizontal: 16, paddingBottom: 16, marginBottom: 2, minHeight: 56 },
  /** Lets long hashes and addresses wrap to the next line. */
  value: { flexShrink: 1, minWidth: 0 },
});
