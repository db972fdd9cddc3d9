/** The frame of the field that is being typed in stands out. */
import { useState } from 'react';
import type { TextInputProps } from 'react-native';
import { useTheme } from '../theme';

type Handlers = Pick<TextInputProps, 'onFocus' | 'onBlur'>;

/** Answers the border's style, null while somebody types elsewhere, and the properties of the field. */
export function useActiveBorder({ onFocus, onBlur }: Handlers = {}) {
  const [isActive, setActive] = useState(false);
  const { gradient } = useTheme().common;
  const handlers: Handlers = {
    onFocus(event) {
      setActive(true);
      onFocus?.(event);
    },
    onBlur(event) {
      setActive(false);
      onBlur?.(event);
    },
  };
  return { border: isActive ? { borderColor: gradient.primary[0] } : null, handlers };
}
