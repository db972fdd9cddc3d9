/*
 * Draws the icons of the glyph map in a wrapping grid, with the name under each.
 */
import { StyleSheet } from 'react-native';
import type { IconName } from '../../icons/CVIcon';
import { iconGlyphMap } from '../../icons/glyphMap';
import { CVIcon, Row, Text, View } from '../../kit';
import { Sample } from '../Sample';

/**
 * Read from the glyph map once at module load, so an added glyph appears here without a change.
 * The names double as React keys.
 */
const NAMES: IconName[] = iconGlyphMap.glyphs.map(({ css }) => css);

export const Icons = () => (
  <Sample name="CVIcon">
    <Row wrap="wrap">
      {NAMES.map((name) => (
        <View key={name} align="center" style={styles.cell}>
          <CVIcon name={name} size={24} />
          <Text size="micro" font="regular" align="center" color="components.tokenItem.displayName">
            {name}
          </Text>
        </View>
      ))}
    </Row>
  </Sample>
);

/**
 * A width of 20% puts five icons in a row.
 */
const styles = StyleSheet.create({ cell: { width: '20%', height: 60, gap: 6 } });
