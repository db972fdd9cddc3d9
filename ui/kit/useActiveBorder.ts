/** Highlights the border of a text field while the field has the focus. */
import { useState } from 'react';
import type { TextInputProps } from 'react-native';
import { useTheme } from '../theme';

type Handlers = Pick<TextInputProps, 'onFocus' | 'onBlur'>;

/** Returns the border's style (null without focus) and the handlers to pass to the field. */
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
