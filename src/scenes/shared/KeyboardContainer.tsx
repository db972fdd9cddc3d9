/** Scrolls, and gives way to the keyboard: whatever is typed stays in sight. For everything that has a field. */
import { useTheme } from '@ui/theme';
import { type ComponentProps, type ComponentPropsWithRef, type ReactNode, useRef, useState } from 'react';
import { KeyboardAvoidingView, ScrollView, StyleSheet, View } from 'react-native';
import { deviceOS } from '@/platform/device';

/** Ends above the keyboard. For a main button that stands below more than one page. */
export function KeyboardFrame(props: ComponentProps<typeof KeyboardAvoidingView>) {
  const frame = useRef<View>(null);
  // The toolkit's view knows where it lies in its parent, and the keyboard where it lies on the display.
  const [top, setTop] = useState(0);
  return (
    <View ref={frame} style={styles.fill} onLayout={() => frame.current?.measureInWindow((_left, y) => setTop(y))}>
      <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={top} style={styles.fill} {...props} />
    </View>
  );
}

interface Props {
  /** Of the outer view, which gives way to the keyboard on Android. */
  android?: ComponentProps<typeof KeyboardAvoidingView>;
  /** Of the scrolling part, which moves the focused field into view on an iPhone. */
  ios?: ComponentPropsWithRef<typeof ScrollView>;
  children: ReactNode;
  /** The screen's main action: at the bottom, always in sight, above the keyboard too. */
  footer?: ReactNode;
}

export function KeyboardContainer({ android, ios, children, footer }: Props) {
  const style = [styles.fill, { backgroundColor: useTheme().common.background }];
  return (
    <KeyboardFrame behavior={deviceOS === 'android' || footer ? 'padding' : undefined} style={style} {...android}>
      <ScrollView
        automaticallyAdjustKeyboardInsets
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        style={style}
        {...ios}
        contentContainerStyle={[styles.content, ios?.contentContainerStyle]}
      >
        {children}
      </ScrollView>
      {footer && <View style={styles.footer}>{footer}</View>}
    </KeyboardFrame>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { flexGrow: 1 },
  footer: { padding: 16, gap: 10 },
});
