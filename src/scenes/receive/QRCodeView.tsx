import { ActivityIndicatorStyled, Img } from '@ui/kit';
import { Colors, type LiteralColor } from '@ui/theme';
import { encodeQR } from 'qr';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { Path, Svg } from 'react-native-svg';
import type { PictureSource } from '@/platform/Picture';
import { AnimatedHeight } from './AnimatedHeight';

interface Props {
  /** The text in the code. */
  value: string;
  size?: number;
  bgColor?: LiteralColor;
  fgColor?: LiteralColor;
  /** Shows that the code is on its way. */
  loading?: boolean;
  /** Called once, when this is first shown. */
  onLoad: () => void;
  /** The text doesn't fit into a code. */
  onError?: (error: unknown) => void;
  /** Drawn in the middle. */
  logo?: PictureSource;
}

export function QRCodeView({
  value,
  size = 100,
  bgColor = Colors.veryLightGray,
  fgColor = Colors.veryDarkBlue,
  loading = false,
  onLoad,
  onError,
  logo,
}: Props) {
  useEffect(() => {
    onLoad();
  }, []);
  const code = draw(value);
  useEffect(() => {
    if (code.error) onError?.(code.error);
  }, [value]);

  if (loading) {
    return (
      <View style={[styles.center, { height: size + 61 }]}>
        <AnimatedHeight height={40}>
          <ActivityIndicatorStyled size="small" color={Colors.veryDarkBlue} style={styles.spinner} />
        </AnimatedHeight>
      </View>
    );
  }
  return (
    <View style={styles.box}>
      <View
        role="img"
        aria-label={value}
        style={[styles.center, { width: size, height: size, backgroundColor: bgColor }]}
      >
        {code.path && (
          <Svg style={StyleSheet.absoluteFill} viewBox={code.viewBox}>
            <Path d={code.path} fill={fgColor} />
          </Svg>
        )}
        {logo ? (
          <View style={[styles.logo, { backgroundColor: bgColor }]}>
            <Img source={logo} width={30} height={30} />
          </View>
        ) : null}
      </View>
    </View>
  );
}

/** Modules left free on each side, beside what the box leaves. */
const MARGIN = 2;

/** Longer texts would need modules too small for a camera. */
const LONG = 150;

/**
 * As one path with a square for each dark module. A quarter of the code may be hidden, of a long text's a seventh: the
 * logo covers less.
 */
function draw(value: string): { path?: string; viewBox?: string; error?: unknown } {
  try {
    const modules = encodeQR(value, 'raw', { ecc: value.length > LONG ? 'medium' : 'quartile', border: MARGIN });
    const squares = modules.map((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')).join(''));
    return { path: squares.join(''), viewBox: `0 0 ${modules.length} ${modules.length}` };
  } catch (error) {
    return { error };
  }
}

const styles = StyleSheet.create({
  center: { alignItems: 'center', justifyContent: 'center' },
  spinner: { height: 40 },
  box: { padding: 10, borderRadius: 10 },
  logo: { padding: 10 },
});
