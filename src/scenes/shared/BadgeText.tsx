import { Text } from '@ui/kit';
import type { ComponentProps } from 'react';
import { StyleSheet } from 'react-native';

/** Text for a `Badge`, such as the type of a transaction. */
export const BadgeText = ({ style, ...props }: ComponentProps<typeof Text>) => (
  <Text lineHeight={11} letterSpacing={0.6} color="white" numberOfLines={1} {...props} style={[styles.word, style]} />
);

const styles = StyleSheet.create({ word: { fontSize: 11, top: 1 } });
