import type { ReactNode } from 'react';
import { Row, Text, View } from '../kit';
import type { LiteralColor } from '../theme';
import { Colors, type SpacingStep } from '../tokens';
import { Colors as legacyColors } from '../tokens/legacy';
import { Toggle, type ToggleProps } from './Toggle';

interface Props extends Omit<ToggleProps, 'disabled' | 'name'> {
  label?: string | (() => ReactNode);
  paddingY?: SpacingStep;
  /** Between the switch and the caption. */
  marginRight?: number;
}

const AROUND_THE_SWITCH = { top: 20, bottom: 20, left: 50, right: 50 };

const ToggleRow = ({
  label,
  paddingY = 'large',
  marginRight = 16,
  hitSlopArea = AROUND_THE_SWITCH,
  captionColor,
  ...toggle
}: Props & { captionColor: LiteralColor }) => (
  <Row paddingY={paddingY} align="center" justify="center">
    {/* Its touch area lies over the caption. */}
    <View marginRight={marginRight} style={{ zIndex: 1 }}>
      <Toggle name={typeof label === 'string' ? label : undefined} hitSlopArea={hitSlopArea} {...toggle} />
    </View>
    <View height={40} align="center" justify="center" style={{ flexShrink: 1 }}>
      {typeof label === 'string' ? (
        <Text size="tiny" color={captionColor}>
          {label}
        </Text>
      ) : (
        label?.()
      )}
    </View>
  </Row>
);

export const LabeledToggle = (props: Props) => <ToggleRow {...props} captionColor={Colors.greyBlue} />;

/** With the caption of the legacy kit. The bare `Toggle` is the same in both. */
export const LegacyLabeledToggle = (props: Omit<Props, 'marginRight'>) => (
  <ToggleRow {...props} captionColor={legacyColors.greyBlue} />
);
