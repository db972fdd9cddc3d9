/** The parts that `NavigationHeader` shows while no search is active. */
import type { ReactNode } from 'react';
import { t } from '@/i18n/translator';
import { capitalizeFirstLetter } from '@/utils/texts';
import { CVIcon, Row, Text, Touchable } from '../kit';
import type { FontSizeStep } from '../tokens';
import { useHeaderStyle } from './headerStyle';

/**
 * The height includes the padding: of the default 60 points, 2 × 10 are padding and 40 remain,
 * which holds the title's line height of 36.
 */
export const HeaderWrapper = ({ height = 60, children }: { height?: number; children: ReactNode }) => (
  <Row height={height} align="center" justify="space-between" style={{ paddingVertical: 10, paddingHorizontal: 16 }}>
    {children}
  </Row>
);

interface TitleProps {
  title: string;
  size?: FontSizeStep;
  uppercase?: boolean;
  testID?: string;
}

/**
 * Keeps the title on one line: a long one shrinks to 0.6 of its size at the least and is then cut
 * off. The font scale of the system is ignored, so that the text fits the fixed line height.
 */
export const Title = ({ title, size = 'xlarge', uppercase = false, testID }: TitleProps) => (
  <Text
    {...useHeaderStyle().title}
    role="heading"
    lineHeight={36}
    size={size}
    allowFontScaling={false}
    numberOfLines={1}
    adjustsFontSizeToFit
    minimumFontScale={0.6}
    testID={testID}
  >
    {uppercase ? title.toUpperCase() : capitalizeFirstLetter(title)}
  </Text>
);

/** Padding that makes the buttons large enough for a finger. */
const touchArea = { paddingHorizontal: 12, paddingVertical: 12 };

/**
 * The icon size of 23 plus 12 points of padding on either side makes a button about 47 points
 * high.
 */
export const SearchButton = ({ onPress, testID }: { onPress: () => void; testID?: string }) => (
  <Touchable aria-label={t('buttons.search')} onPress={onPress} testID={testID} style={touchArea}>
    <CVIcon name="search" size={23} color={useHeaderStyle().searchButton} />
  </Touchable>
);

interface BackOrCloseButtonProps {
  /** Shows a close button instead of the back button. */
  onClose?: () => void;
  onBack?: () => void;
  /**
   * Used by the back button only; it has no effect while `onClose` is set.
   */
  onLongBackPress?: () => void;
  testCloseBtn?: string;
  testBackBtn?: string;
}

/**
 * `onClose` wins if both callbacks are set. With neither, a back button without an action would
 * appear, so callers check first, as `NavigationHeader` does.
 */
export function BackOrCloseButton({
  onClose,
  onBack,
  onLongBackPress,
  testCloseBtn,
  testBackBtn,
}: BackOrCloseButtonProps) {
  // Only the close icon takes its size from the style, 21 or 13 in the legacy look. The back arrow
  // is 21 in both.
  const { closeButton, closeSize, backButton } = useHeaderStyle();
  return onClose ? (
    <Touchable
      aria-label={t('review.submitReview.closeButton')}
      onPress={onClose}
      testID={testCloseBtn}
      style={touchArea}
    >
      <CVIcon name="close" size={closeSize} color={closeButton} />
    </Touchable>
  ) : (
    <Touchable
      aria-label={t('review.reason.back')}
      onPress={onBack}
      onLongPress={onLongBackPress}
      testID={testBackBtn}
      style={touchArea}
    >
      <CVIcon name="arrow-left" size={21} color={backButton} />
    </Touchable>
  );
}
