import { useEffect, useLayoutEffect, useRef } from 'react';
import { Animated, StyleSheet, type View, type ViewStyle } from 'react-native';
import { motionTime } from '../motion';
import type { StackCard } from './StackView';

const FADE = 160;

/** Style of covered cards. They stay mounted, but become invisible once the card above has faded in. */
const hidden = {
  visibility: 'hidden',
  transitionProperty: 'visibility',
  transitionDelay: `${FADE}ms`,
} as unknown as ViewStyle;

interface CardProps {
  card: StackCard;
  /** A covered card ignores clicks and keys at once, so that a second press on it has no effect. */
  isCovered: boolean;
  isHidden: boolean;
  /** The first card is shown at once. Later ones fade in. */
  isFirst: boolean;
}

function Card({ card, isCovered, isHidden, isFirst }: CardProps) {
  const view = useRef<View>(null);
  const lastFocused = useRef<HTMLElement>(null);
  // Moves the focus of the keyboard and of screen readers to the new screen. When the user returns, it goes back to
  // where it was.
  useLayoutEffect(() => {
    const element = view.current as unknown as HTMLElement;
    const isWithin = element.contains(document.activeElement);
    if (isCovered && isWithin) lastFocused.current = document.activeElement as HTMLElement;
    element.inert = isCovered;
    if (isCovered || isWithin) return;
    const target = lastFocused.current?.isConnected ? lastFocused.current : element;
    target.focus({ preventScroll: true });
  }, [isCovered]);
  const opacity = useRef(new Animated.Value(isFirst ? 1 : 0)).current;
  useEffect(() => {
    Animated.timing(opacity, { toValue: 1, duration: motionTime(FADE), useNativeDriver: false }).start();
  }, [opacity]);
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
