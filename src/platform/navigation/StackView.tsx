/** A stack of screens. On a phone each is a native one; the wallet alone decides when one goes. */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { ScreenStack, ScreenStackItem } from 'react-native-screens';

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
  return (
    <ScreenStack
      style={StyleSheet.absoluteFill}
      accessibilityElementsHidden={isCovered}
      importantForAccessibility={isCovered ? 'no-hide-descendants' : 'auto'}
    >
      {cards.map(({ id, content, transparent }, index) => (
        <ScreenStackItem
          key={id}
          screenId={id}
          style={StyleSheet.absoluteFill}
          stackPresentation={transparent ? 'transparentModal' : 'push'}
          stackAnimation="fade"
          gestureEnabled={false}
          headerConfig={{ hidden: true }}
        >
          {/* Covered, it is out of reach at once: a second press on it counts for nothing. */}
          <View style={[styles.fill, { pointerEvents: isCovered || index < cards.length - 1 ? 'none' : 'auto' }]}>
            {content}
          </View>
        </ScreenStackItem>
      ))}
    </ScreenStack>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
