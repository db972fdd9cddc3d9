/**
 * Draws a stack of screens on phones, as native screens. The phone's gesture for going back is disabled, so that only
 * the wallet's own code closes screens.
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
  /** Whether an overlay covers the whole stack. Then the stack ignores touches, and screen readers skip it. */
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
                {/* A covered screen ignores touches as soon as the next screen begins to fade in, so that the second tap of a double tap has no effect. */}
                <View style={[styles.fill, { pointerEvents: isUnderCard || index < top ? 'none' : 'auto' }]}>
                  <InSight value={isInSight && index === top}>{content}</InSight>
                </View>
              </ScreenStackItem>
            ),
        )}
      </ScreenStack>
      {/* Transparent cards are drawn as plain views. Transparent native screens would be windows, and an iPhone can show only one window at a time. */}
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
