import { useEffect, useLayoutEffect, useRef } from 'react';
import { Animated, StyleSheet, type View, type ViewStyle } from 'react-native';
import { motionTime } from '../motion';
import { useConstant } from '../useConstant';
import type { StackCard } from './StackView';

const FADE = 160;

/** Style of a covered card. The card stays mounted and becomes invisible after the card above it has faded in. */
const hidden = {
  visibility: 'hidden',
  transitionProperty: 'visibility',
  transitionDelay: `${FADE}ms`,
} as unknown as ViewStyle;

interface CardProps {
  card: StackCard;
  /**
   * Whether another card is above this one. Then this card ignores clicks and keys immediately, so that the second
   * press of a double click has no effect.
   */
  isCovered: boolean;
  isHidden: boolean;
  /** Whether this is the first card of the stack. It appears without an animation, and later ones fade in. */
  isFirst: boolean;
}

function Card({ card, isCovered, isHidden, isFirst }: CardProps) {
  const view = useRef<View>(null);
  const lastFocused = useRef<HTMLElement>(null);
  // Moves the focus of the keyboard and of screen readers to a new card. When the user returns to an earlier card,
  // focuses the element that was last focused in that card.
  useLayoutEffect(() => {
    const element = view.current as unknown as HTMLElement;
    const isWithin = element.contains(document.activeElement);
    if (isCovered && isWithin) lastFocused.current = document.activeElement as HTMLElement;
    element.inert = isCovered;
    if (isCovered || isWithin) return;
    const target = lastFocused.current?.isConnected ? lastFocused.current : element;
    target.focus({ preventScroll: true });
  }, [isCovered]);
  const opacity = useConstant(() => new Animated.Value(isFirst ? 1 : 0));
  useEffect(() => {
    Animated.timing(opacity, { toValue: 1, duration: motionTime(FADE), useNativeDriver: false }).start();
  }, []);
  return (
    <Animated.View ref={view} tabIndex={-1} style={[StyleSheet.absoluteFill, { opacity }, isHidden && hidden]}>
      {card.content}
    </Animated.View>
  );
}

export function StackView({ cards, isCovered = false }: { cards: readonly StackCard[]; isCovered?: boolean }) {
  const lowestSeen = isCovered ? cards.length : cards.findLastIndex((card) => !card.transparent);
  return cards.map((card, index) => (
    <Card
      key={card.id}
      card={card}
      isCovered={isCovered || index < cards.length - 1}
      isHidden={index < lowestSeen}
      isFirst={index === 0}
    />
  ));
}
