/** What the screens that receive and request money are made of. */
import { Row, Text, TokenImage, Touchable } from '@ui/kit';
import { Colors, useTheme } from '@ui/theme';
import type { ComponentProps, ReactNode } from 'react';
import { KeyboardAvoidingView, ScrollView, StyleSheet, View } from 'react-native';
import { deviceOS } from '@/platform/device';
import { shortenString } from '@/utils/texts';

interface KeyboardContainerProps {
  /** Of the outer view, which gives way to the keyboard on Android. */
  android?: ComponentProps<typeof KeyboardAvoidingView>;
  /** Of the scrolling part, which moves the focused field into view on an iPhone. */
  ios?: ComponentProps<typeof ScrollView>;
  children: ReactNode;
}

export function KeyboardContainer({ android, ios, children }: KeyboardContainerProps) {
  const style = [styles.fill, { backgroundColor: useTheme().common.background }];
  return (
    <KeyboardAvoidingView behavior={deviceOS === 'android' ? 'padding' : undefined} style={style} {...android}>
      <ScrollView
        automaticallyAdjustKeyboardInsets
        keyboardShouldPersistTaps="handled"
        style={style}
        contentContainerStyle={styles.content}
        {...ios}
      >
        {children}
      </ScrollView>
    </KeyboardAvoidingView>
  );
}

interface AccountProps {
  icon: ComponentProps<typeof TokenImage>['source'];
  name: string;
  currentAddress: string;
}

/** Whose money it will be. */
export const Account = ({ icon, name, currentAddress }: AccountProps) => (
  <Row marginBottom={16}>
    <TokenImage source={icon} />
    <View style={styles.account}>
      <Text size="average" lineHeight={24} weight="600" numberOfLines={1} color="receive.requestDetail.addressName">
        {name}
      </Text>
      <Text
        size="xsmall"
        lineHeight={20}
        numberOfLines={1}
        ellipsizeMode="middle"
        color="receive.requestDetail.address"
        style={styles.address}
      >
        {shortenString(currentAddress)}
      </Text>
    </View>
  </Row>
);

/** Two of them share a row. */
export const ActionButton = ({ style, ...props }: ComponentProps<typeof Touchable>) => (
  <Touchable {...props} style={[styles.action, style]} />
);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { flexGrow: 1 },
  account: { flex: 1, paddingHorizontal: 12 },
  address: { width: 182 },
  action: {
    height: 40,
    borderRadius: 5,
    paddingVertical: 5,
    flexGrow: 0.5,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.veryDarkDesaturatedBlue,
  },
});
