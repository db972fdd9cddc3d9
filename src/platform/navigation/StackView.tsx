/**
 * A stack of screens, which phones draw as native screens. Only the wallet's own code closes them: the phone's swipe
 * back is switched off.
 */
import { type ReactNode, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { ScreenStack, ScreenStackItem } from 'react-native-screens';
import { InSight } from './windows';

export interface StackCard {
  id: string;
  content: ReactNode;
  transparent?: boolean;
}

interface Props {
  cards: readonly StackCard[];
  /** Whether something covers the whole stack. Then neither touches nor a screen reader reach it. */
  isCovered?: boolean;
}

export function StackView({ cards, isCovered = false }: Props) {
  const isInSight = useContext(InSight) && !isCovered;
  const top = cards.findLastIndex(({ transparent }) => !transparent);
  const isUnderCard = isCovered || top < cards.length - 1;
  return (
    <>
      <ScreenStack
        style={StyleSheet.absoluteFill}
        accessibilityElementsHidden={isUnderCard}
        importantForAccessibility={isUnderCard ? 'no-hide-descendants' : 'auto'}
      >
        {cards.map(
          ({ id, content, transparent }, index) =>
            !transparent && (
              <ScreenStackItem
                key={id}
                screenId={id}
                style={StyleSheet.absoluteFill}
                stackPresentation="push"
                stackAnimation="fade"
                gestureEnabled={false}
                headerConfig={{ hidden: true }}
              >
                {/* A covered screen ignores touches at once, so that a second tap on it has no effect. */}
                <View style={[styles.fill, { pointerEvents: isUnderCard || index < top ? 'none' : 'auto' }]}>
                  <InSight value={isInSight && index === top}>{content}</InSight>
                </View>
              </ScreenStackItem>
            ),
        )}
      </ScreenStack>
      {/* Transparent cards are plain views. As native screens they would be windows, and an iPhone shows only one window at a time. */}
      {cards.map(
        ({ id, content, transparent }, index) =>
          transparent && (
            <View key={id} style={[StyleSheet.absoluteFill, index < top && styles.covered]}>
              {content}
            </View>
          ),
      )}
    </>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, covered: { display: 'none' } });
