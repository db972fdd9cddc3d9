/** Components that show the words of a mnemonic, private keys and addresses. */
import { CVIcon, Gradient, Text, Touchable, View } from '@ui/kit';
import type { TouchableProps } from '@ui/kit/pressables';
import { useTheme } from '@ui/theme';
import { theme as modes, Spacing } from '@ui/tokens';
import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';

interface SeedWordProps {
  word: string;
  /** Position of the word in the mnemonic, starting with 1. */
  number?: number;
  /**
   * If true, the word is an item of a list that is only read: it is 40 high instead of 44 and gets
   * no extended tap area.
   */
  disabled?: boolean;
  /**
   * Set on the touchable and on the text inside it, so a search for it can find two elements.
   */
  testID?: string;
  onPress?: () => void;
}

/** Extends the area that can be tapped around a word, up to the neighbouring words. */
const WORD_HIT_SLOP = { top: 9, bottom: 9, left: 4, right: 4 };

/**
 * Shows one word in a rounded frame. With `number`, a badge with the position stands before the
 * word; without it, the text gets another margin instead. `VerifySeed` passes no number, as it
 * shows the words shuffled. A long word shrinks to stay on one line.
 */
export function SeedWord({ word, number, disabled, testID, onPress }: SeedWordProps) {
  const theme = useTheme();
  return (
    <View height={disabled ? 40 : 44} justify="center">
      <Touchable
        role={disabled ? 'listitem' : 'button'}
        disabled={disabled}
        hitSlop={disabled ? undefined : WORD_HIT_SLOP}
        onPress={onPress}
        testID={testID}
        style={[styles.word, { borderColor: theme.common.quietText }]}
      >
        {number !== undefined && (
          <Gradient
            colors={modes.buttonGradient({ theme })}
            start={{ x: 0, y: 0.5 }}
            end={{ x: 1, y: 0.5 }}
            style={styles.number}
          >
            <Text size="tiny" color="white">
              {number}
            </Text>
          </Gradient>
        )}
        <Text
          numberOfLines={1}
          adjustsFontSizeToFit
          size="smaller"
          testID={testID}
          style={[styles.wordText, number === undefined && styles.wordAlone]}
        >
          {word}
        </Text>
      </Touchable>
    </View>
  );
}

/**
 * `style` comes after the spread props, so a style passed by the caller is replaced.
 * `SeedWordsCard` and `Card` merge it instead.
 */
export const GetNewSeedButton = (props: TouchableProps) => (
  <Touchable {...props} style={styles.newSeed}>
    <CVIcon name="refresh" size={20} color="common.quietText" />
    <Text font="bold" size="xsmall" letterSpacing={0.6} color="common.quietText" style={styles.newSeedText}>
      {t('createWalletStep1.newSeedButton').toUpperCase()}
    </Text>
  </Touchable>
);

/** Card with the words that the user has already put in order. */
export const SeedWordsCard = (props: ComponentProps<typeof View>) => (
  <View
    align="flex-start"
    justify="flex-start"
    background="common.secondaryBackground"
    {...props}
    style={[styles.wordsCard, props.style]}
  />
);

/** @public */
export const Card = (props: ComponentProps<typeof View>) => <View {...props} style={[styles.card, props.style]} />;

/**
 * Passes its margin and background through `Card`, which spreads them onto the view and adds the
 * rounded corners and the shadow.
 */
export const SecretCard = ({ children }: { children: ReactNode }) => (
  <Card margin={20} background="common.secondaryBackground">
    {children}
  </Card>
);

/** @public */
export const SecretText = (props: ComponentProps<typeof Text>) => (
  <Text {...props} style={[styles.secret, props.style]} />
);

/**
 * Sets no line limit, so that a long secret can wrap instead of being cut off.
 */
export const Secret = ({ secret }: { secret: string }) => (
  <SecretText size="smaller" lineHeight={24} align="center">
    {secret}
  </SecretText>
);

/**
 * `borderColor` shows on the left edge alone, because the `address` style sets a border width just
 * for that side.
 */
export const AddressCard = ({ borderColor, children }: { borderColor: string; children: ReactNode }) => (
  <View style={[styles.address, { borderColor }]}>{children}</View>
);

/**
 * Drawn as a view with a background, 0.5 high, and not as a border.
 */
export const HorizontalLine = () => <View background="common.borderColor" style={styles.line} />;

/**
 * The minimum height of `wordsCard` keeps the card open while no word is chosen. With the styles
 * of `VerifySeed`, two rows need 2 × 38 + 16 = 92 and still fit into 120; a third row needs 130,
 * so the card grows.
 */
const styles = StyleSheet.create({
  word: { flexDirection: 'row', alignItems: 'center', borderWidth: 1, borderRadius: 20, padding: 5 },
  number: { width: 20, height: 20, borderRadius: 10, marginRight: 8, alignItems: 'center', justifyContent: 'center' },
  wordText: { flexShrink: 1, marginRight: 5 },
  wordAlone: { marginHorizontal: 10 },
  newSeed: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', padding: Spacing.average },
  newSeedText: { marginLeft: 10 },
  wordsCard: { minHeight: 120, maxHeight: 170 },
  card: { borderRadius: 8, overflow: 'hidden', elevation: 5, boxShadow: '0px 1px 1px rgba(0, 0, 0, 0.54)' },
  secret: { marginTop: 24, marginBottom: 52, marginHorizontal: 16 },
  address: { minHeight: 56, paddingVertical: 12, borderLeftWidth: 2 },
  line: { height: 0.5, opacity: 0.4, marginTop: 16 },
});
