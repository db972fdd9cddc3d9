/** A stack of screens. On a phone each is a native one; the wallet alone decides when one goes. */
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
  /** Something stands before all of it: nobody may read or use it. */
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
                {/* Covered, it is out of reach at once: a second press on it counts for nothing. */}
                <View style={[styles.fill, { pointerEvents: isUnderCard || index < top ? 'none' : 'auto' }]}>
                  <InSight value={isInSight && index === top}>{content}</InSight>
                </View>
              </ScreenStackItem>
            ),
        )}
      </ScreenStack>
      {/* As a native screen, one that others show through would be a window, and an iPhone shows those one at a time. */}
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
