import { useEffect, useRef } from 'react';
import { Animated, StyleSheet, type ViewStyle } from 'react-native';
import type { StackCard } from './StackView';

const FADE = 160;

/** Covered cards stay alive, out of sight and out of reach, once the card above has faded in. */
const hidden = {
  visibility: 'hidden',
  transitionProperty: 'visibility',
  transitionDelay: `${FADE}ms`,
} as unknown as ViewStyle;

/** The first card stands at once, later ones fade in. */
function Card({ card, isHidden, isFirst }: { card: StackCard; isHidden: boolean; isFirst: boolean }) {
  const opacity = useRef(new Animated.Value(isFirst ? 1 : 0)).current;
  useEffect(() => {
    Animated.timing(opacity, { toValue: 1, duration: FADE, useNativeDriver: false }).start();
  }, [opacity]);
  return (
    <Animated.View style={[StyleSheet.absoluteFill, { opacity }, isHidden && hidden]}>{card.content}</Animated.View>
  );
}

export function StackView({ cards, isCovered = false }: { cards: readonly StackCard[]; isCovered?: boolean }) {
  const lowestSeen = isCovered ? cards.length : cards.findLastIndex((card) => !card.transparent);
  return cards.map((card, index) => (
    <Card key={card.id} card={card} isHidden={index < lowestSeen} isFirst={index === 0} />
  ));
}
