/*
 * Draws the current theme as swatches, one sample per section. Each section is flattened into
 * pairs of path and value, and the value decides between a gradient and a plain fill.
 */
import { View as ToolkitView } from 'react-native';
import { Gradient, Row, Text } from '../../kit';
import { useTheme } from '../../theme';
import { Sample } from '../Sample';

/** Returns all colours of a palette with their dotted paths. */
function leaves(node: unknown, path: string): [path: string, value: unknown][] {
  // Arrays end the descent because a gradient is one value, and null because its typeof is also
  // 'object'. With path common, { text: '#fff' } yields common.text.
  return typeof node === 'object' && node !== null && !Array.isArray(node)
    ? Object.entries(node).flatMap(([key, value]) => leaves(value, `${path}.${key}`))
    : [[path, node]];
}

export function Colors() {
  // These three are not colour sections, so they are taken out before the rest is drawn.
  const { getColor: _, images: __, mode: ___, ...sections } = useTheme();
  return Object.entries(sections).map(([name, section]) => (
    <Sample key={name} name={name}>
      {leaves(section, name).map(([path, value]) => (
        <Row key={path} align="center">
          {Array.isArray(value) ? (
            <Gradient colors={value as never} style={swatch} />
          ) : (
            <ToolkitView style={[swatch, { backgroundColor: String(value) }]} />
          )}
          <Text font="regular" size="mediumTiny">
            {path}
          </Text>
        </Row>
      ))}
    </Sample>
  ));
}

const swatch = { width: 32, height: 20, borderRadius: 4, margin: 4, borderWidth: 1, borderColor: '#7B7DB3' } as const;
