/*
 * Draws a switch with a label to its right. The label handles no presses itself: the switch's
 * touch area reaches over it, so a press there arrives at `Toggle`.
 */
import type { ReactNode } from 'react';
import { Row, Text, View } from '../kit';
import type { SpacingStep } from '../tokens';
import { Toggle, type ToggleProps } from './Toggle';

interface Props extends Omit<ToggleProps, 'disabled'> {
  /**
   * A string also names the switch for screen readers if `name` is missing. A function gives no
   * such name, so pass `name` along with it.
   */
  label?: string | (() => ReactNode);
  paddingY?: SpacingStep;
  /** Space between the switch and the label. */
  marginRight?: number;
}

/**
 * With the default margin of 16, the 50 on the right cover the first 34 units of the label.
 */
const AROUND_THE_SWITCH = { top: 20, bottom: 20, left: 50, right: 50 };

export const LabeledToggle = ({
  label,
  paddingY = 'large',
  marginRight = 16,
  hitSlopArea = AROUND_THE_SWITCH,
  name,
  ...toggle
}: Props) => (
  <Row paddingY={paddingY} align="center" justify="center">
    {/* Lies above the label, so that the switch's touch area also covers the label. */}
    <View marginRight={marginRight} style={{ zIndex: 1 }}>
      <Toggle name={name ?? (typeof label === 'string' ? label : undefined)} hitSlopArea={hitSlopArea} {...toggle} />
    </View>
    <View height={40} align="center" justify="center" style={{ flexShrink: 1 }}>
      {typeof label === 'string' ? (
        <Text size="tiny" color="common.quietText">
          {label}
        </Text>
      ) : (
        label?.()
      )}
    </View>
  </Row>
);
