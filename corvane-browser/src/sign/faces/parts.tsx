/** Components that several sides of the sign card use. */
import { Text, View } from '@ui/kit';
import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { useTerms } from '../../base/contexts';
import { lineOf } from '../messages';
import type { SignedField, Unlimited } from '../signer';

/**
 * `SignDetails` uses it for the space between rows, columns and fees alike.
 */
export const GAP = 4;

export const Title = ({ children }: { children: string }) => (
  <Text role="heading" color="browser.sign.title" numberOfLines={1} adjustsFontSizeToFit style={styles.title}>
    {children}
  </Text>
);

interface ItemWrapProps extends ComponentProps<typeof View> {
  isError?: boolean;
}

/**
 * The caller's style comes after `styles.wrap` and wins where both set a property. The other props
 * are spread last, so they can replace even the background.
 */
export const ItemWrap = ({ isError, style, ...props }: ItemWrapProps) => (
  <View
    justify="center"
    background={isError ? 'browser.sign.details.highRisk.background' : 'browser.sign.listItem.background'}
    style={[styles.wrap, style]}
    {...props}
  />
);

interface ItemProps {
  title: string;
  /** Shown completely, on as many lines as necessary. */
  value?: string | null;
  /** Shown below the value, or instead of it. */
  children?: ReactNode;
  testID?: string;
}

/**
 * A null or empty `value` draws no line, which lets `children` take its place.
 */
export const Item = ({ title, value, children, testID }: ItemProps) => (
  <ItemWrap testID={testID}>
    <Text color="browser.sign.listItem.title" style={styles.name}>
      {title}
    </Text>
    {value && <Value>{value}</Value>}
    {children}
  </ItemWrap>
);

/**
 * `style` is taken out of the props so that it is merged with the default instead of replacing it.
 */
export const Value = ({ children, style, ...props }: ComponentProps<typeof Text>) => (
  <Text color="browser.sign.listItem.value" selectable style={[styles.value, style]} {...props}>
    {children}
  </Text>
);

/** Lists the fields of a request, each on a new line. Fields within a field are indented. */
export function Fields({ fields, depth = 0 }: { fields: readonly SignedField[]; depth?: number }) {
  const { get } = useTerms();
  // `trim` removes the space that would remain after the word if the token has no name.
  const write = (value: string | Unlimited) =>
    typeof value === 'string' ? value : `${get('sign.details.unlimited')} ${value.unlimitedToken}`.trim();
  // Names serve as React keys, so fields of one level need different names. A list draws no text
  // beside its name and calls `Fields` again. The margin is 0 at the top and 10 on each nested
  // level; as the views are nested, margins add up, to 20 at depth 2. `lineOf` keeps a line break
  // in a name or value from looking like another field.
  return fields.map(({ name, value }) => (
    <View key={name} marginLeft={depth && 10}>
      <Text font="regular" color="browser.sign.listItem.value" selectable style={styles.field}>
        <Text font="regular" color="browser.sign.listItem.title" style={styles.field}>
          {`${lineOf(name)}  `}
        </Text>
        {!Array.isArray(value) && lineOf(write(value))}
      </Text>
      {Array.isArray(value) && <Fields fields={value} depth={depth + 1} />}
    </View>
  ));
}

const styles = StyleSheet.create({
  title: { fontSize: 24, lineHeight: 32, fontWeight: '600', flexShrink: 1 },
  wrap: { minHeight: 44, borderRadius: 4, paddingHorizontal: 10, paddingVertical: 6 },
  name: { fontSize: 10, lineHeight: 14 },
  value: { fontSize: 12, lineHeight: 17 },
  field: { fontSize: 10.5, lineHeight: 16 },
});
