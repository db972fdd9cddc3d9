/** A stack of screens. On a phone each is a native one; the wallet alone decides when one goes. */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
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
      {cards.map(({ id, content, transparent }) => (
        <ScreenStackItem
          key={id}
          screenId={id}
          style={StyleSheet.absoluteFill}
          stackPresentation={transparent ? 'transparentModal' : 'push'}
          stackAnimation="fade"
          gestureEnabled={false}
          headerConfig={{ hidden: true }}
        >
          {content}
        </ScreenStackItem>
      ))}
    </ScreenStack>
  );
}
