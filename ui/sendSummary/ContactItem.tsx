/*
 * Draws one contact as a pressable row, with the name above a line that the alias and the address
 * share. It keeps no state: presses go straight to `onPress`, and the highlight lasts only as long
 * as the touch.
 */
import { Pressable, type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { CVIcon, HorizontalSpacer, Row, Text, View } from '../kit';
import { useTheme } from '../theme';

interface Props {
  name: string;
  /**
   * An empty alias counts as none, and the address then has the line to itself.
   */
  alias?: string;
  address: string;
  onPress?: () => void;
  disabled?: boolean;
}

/** The row of a contact in search results. */
export function ContactItem({ name, alias, address, onPress, disabled }: Props) {
  const { underlayColor, borderBottom } = useTheme().send.accountsSearch.contactItem;
  return (
    <Pressable
      role="button"
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.frame,
        { borderBottomColor: borderBottom },
        pressed && { backgroundColor: underlayColor },
      ]}
    >
      <View background="send.accountsSearch.contactItem.background" style={styles.bar} />
      <View flex={1}>
        <Text font="regular" numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Row align="center" marginTop={5} marginLeft={10} marginRight={8}>
          {alias ? (
            <>
              <Detail style={styles.alias}>{alias}</Detail>
              <HorizontalSpacer />
            </>
          ) : null}
          <Detail style={styles.address}>{address}</Detail>
        </Row>
      </View>
      <CVIcon name="arrow-line-right" size={16} color="send.accountsSearch.contactItem.chevronColor" />
    </Pressable>
  );
}

/**
 * Cuts long texts in the middle, so that the beginning and the end of an address stay readable for
 * comparison.
 */
const Detail = ({ style, children }: { style: StyleProp<TextStyle>; children: string }) => (
  <Text size="tiny" numberOfLines={1} ellipsizeMode="middle" color="send.accountsSearch.contactItem.text" style={style}>
    {children}
  </Text>
);

/**
 * The alias keeps its width up to half of the line, and the address gives way; `minWidth: 0` lets
 * it become narrower than its text. The bar is taller than the minimum row height of 62, and
 * `overflow: 'hidden'` cuts off what sticks out.
 */
const styles = StyleSheet.create({
  frame: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 62,
    paddingVertical: 8,
    paddingHorizontal: 16,
    borderBottomWidth: 0.3,
    overflow: 'hidden',
  },
  bar: { position: 'absolute', top: 0, left: 0, width: 5, height: 80 },
  name: { fontSize: 13 },
  alias: { flexShrink: 0, maxWidth: '50%' },
  address: { flexShrink: 1, minWidth: 0 },
});
