import type { ReactNode } from 'react';
import { Text, View } from '../kit';

/** A widget with its name above it. Set `wide` if the widget reaches to the edges of the screen. */
export const Sample = ({ name, wide, children }: { name: string; wide?: boolean; children: ReactNode }) => (
  <View marginTop={20} marginX={wide ? 0 : 16}>
    <Text
      font="regular"
      size="mediumTiny"
      color="components.tokenItem.displayName"
      marginBottom={8}
      marginX={wide ? 16 : 0}
    >
      {name}
    </Text>
    {children}
  </View>
);
