/**
 * Containers for screens with text fields. They keep the focused field and the main button visible while the keyboard
 * is open.
 */
import { useTheme } from '@ui/theme';
import { type ComponentProps, type ComponentPropsWithRef, type ReactNode, useRef, useState } from 'react';
import { KeyboardAvoidingView, ScrollView, StyleSheet, View } from 'react-native';
import { deviceOS } from '@/platform/device';

/**
 * Container that shrinks to the space above the keyboard. Use it around a screen whose pages share one main button. For
 * a single page, use `KeyboardContainer`.
 */
export function KeyboardFrame(props: ComponentProps<typeof KeyboardAvoidingView>) {
  const frame = useRef<View>(null);
  // `KeyboardAvoidingView` only knows its position inside its parent, but the keyboard's position is relative to the
  // screen. `top` is the difference.
  const [top, setTop] = useState(0);
  return (
    <View ref={frame} style={styles.fill} onLayout={() => frame.current?.measureInWindow((_left, y) => setTop(y))}>
      <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={top} style={styles.fill} {...props} />
    </View>
  );
}

interface Props {
  /** Properties for the outer view, which shrinks on Android when the keyboard opens. */
  android?: ComponentProps<typeof KeyboardAvoidingView>;
  /** Properties for the scroll view, which scrolls the focused field into view on an iPhone. */
  ios?: ComponentPropsWithRef<typeof ScrollView>;
  children: ReactNode;
  /** The screen's main button. Always visible at the bottom, or above the keyboard while it is open. */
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
