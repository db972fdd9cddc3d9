/** The card and the buttons that each step of the rating dialog uses. */
import { GradientButton } from '@ui/buttons';
import { Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { ScreenSize } from '@ui/tokens';
import type { ComponentProps, ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

/**
 * Nine tenths of the screen, but at most 328: a screen 360 wide gives 324, one 390 wide gives 328
 * instead of 351. It is computed once, when the module loads.
 */
const WIDTH = Math.min(0.9 * ScreenSize.width, 328);

interface CardProps {
  title: string;
  subtitle: string;
  children: ReactNode;
  /**
   * Picture in the upper right corner of the card. If it is set, the title becomes narrower, so that the picture
   * doesn't cover the text.
   */
  picture?: ReactNode;
}

/**
 * The picture is rendered after the scroll view and outside it, so it lies on top and stays in
 * place while the text scrolls. Any value except undefined narrows the title, so `Rate`, which
 * passes its frame even before a star is chosen, keeps the same layout when the face appears.
 */
export function Card({ title, subtitle, children, picture }: CardProps) {
  const { container } = useTheme().components.review;
  const isBesidePicture = picture !== undefined;
  return (
    <View style={[styles.card, { backgroundColor: container }]}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
        <View style={isBesidePicture && styles.besidePicture}>
          <Text role="heading" size="medium" lineHeight={28} weight="600" color="components.review.text">
            {title}
          </Text>
        </View>
        <Text font="regular" size="smaller" lineHeight={20} color="components.review.text">
          {subtitle}
        </Text>
        {children}
      </ScrollView>
      {picture}
    </View>
  );
}

/**
 * The 64 is the card's padding of 32 on both sides, so change them together; the widest button is
 * 328 - 64 = 264. The props come last, so a caller can override width and color.
 */
export const MainButton = (props: ComponentProps<typeof GradientButton>) => (
  <GradientButton width={WIDTH - 64} color="components.review.button" {...props} />
);

interface TextButtonProps {
  text: string;
  onPress: () => void;
  testID: string;
}

export const TextButton = ({ text, onPress, testID }: TextButtonProps) => (
  <Touchable aria-label={text} testID={testID} onPress={onPress} style={styles.textButton}>
    <Text size="smaller" color="components.review.text">
      {text}
    </Text>
  </Touchable>
);

const styles = StyleSheet.create({
  card: { width: WIDTH, maxHeight: '90%', borderRadius: 8 },
  content: { padding: 32, paddingTop: 36, gap: 16 },
  besidePicture: { minHeight: 56, marginRight: 80, justifyContent: 'center' },
  textButton: { alignSelf: 'center', padding: 8 },
});
