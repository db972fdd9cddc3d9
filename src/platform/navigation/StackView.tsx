/** A stack of screens. On a phone each is a native one; the wallet alone decides when one goes. */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { ScreenStack, ScreenStackItem } from 'react-native-screens';

export interface StackCard {
  id: string;
  content: ReactNode;
  transparent?: boolean;
}

export function StackView({ cards }: { cards: readonly StackCard[] }) {
  return (
    <ScreenStack style={StyleSheet.absoluteFill}>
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
