/** The parts of the settings list: rows, section titles, and the text for the current choice. */
import type { IconName } from '@ui/icons/CVIcon';
import { CVIcon, Divisory, Gradient, Text, Touchable } from '@ui/kit';
import type { Gradient as GradientValue } from '@ui/theme';
import { Spacing } from '@ui/tokens';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { capitalizeFirstLetter } from '@/utils/texts';

export interface SettingsRowProps {
  title: string;
  icon: IconName;
  testID: string;
  onPress?: () => void;
  /** Shown at the right end of the row, for example a switch. Replaces the arrow. */
  right?: ReactNode;
  hide?: boolean;
}

export function SettingsRow({ title, icon, colors, testID, onPress, right, hide }: SettingsRowProps & IconColors) {
  if (hide) return null;
  const content = (
    <>
      <Gradient colors={colors} end={DOWNWARDS} style={styles.icon}>
        <CVIcon name={icon} size={18} color="white" />
      </Gradient>
      <Text size="smaller" weight="600" lineHeight={16} allowFontScaling={false} numberOfLines={2} style={styles.title}>
        {capitalizeFirstLetter(title)}
      </Text>
      {right ?? (onPress && <Arrow />)}
    </>
  );
  // A row with a switch isn't a button, because only the switch can be pressed.
  return onPress ? (
    <Touchable testID={testID} onPress={onPress} style={[styles.row, styles.pressed]}>
      {content}
    </Touchable>
  ) : (
    <View testID={testID} style={styles.row}>
      {content}
    </View>
  );
}

interface IconColors {
  /** Colours of the square behind the icon. */
  colors: GradientValue;
}

const Arrow = () => <CVIcon name="arrow-line-right" size={16} color="common.quietText" />;

interface SectionTitleProps {
  title: string;
  /** True for the first section, which has no line above its title. */
  isFirst: boolean;
}

export const SettingsSectionTitle = ({ title, isFirst }: SectionTitleProps) => (
  <>
    {!isFirst && (
      <View style={styles.line}>
        <Divisory />
      </View>
    )}
    <Text role="heading" size="small" lineHeight={24} color="common.quietText" style={styles.sectionTitle}>
      {title}
    </Text>
  </>
);

/** Shows the current choice at the right end of a row, followed by the arrow. */
export const RightComponent = ({ text }: { text: string }) => (
  <>
    <Text
      size="smaller"
      weight="500"
      lineHeight={16}
      color="common.quietText"
      allowFontScaling={false}
      numberOfLines={1}
      style={styles.value}
    >
      {text}
    </Text>
    <Arrow />
  </>
);

const DOWNWARDS = { x: 0, y: 1 };

const styles = StyleSheet.create({
  row: { minHeight: 56, flexDirection: 'row', alignItems: 'center' },
  /**
   * The row is 8 pixels wider on both sides, so that the frame for keyboard focus keeps a distance from the icon and
   * the arrow.
   */
  pressed: { marginHorizontal: -8, paddingHorizontal: 8, borderRadius: 8 },
  icon: { width: 24, height: 24, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
  title: { flex: 1, marginLeft: 16, marginRight: 8 },
  value: { marginRight: 14 },
  line: { marginTop: Spacing.medium, marginBottom: Spacing.small },
  sectionTitle: { marginTop: Spacing.medium, marginBottom: Spacing.small },
});
