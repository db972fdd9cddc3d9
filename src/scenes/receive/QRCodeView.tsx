import { ActivityIndicatorStyled, Img } from '@ui/kit';
import { Colors, type LiteralColor } from '@ui/theme';
import { encodeQR } from 'qr';
import { useEffect, useEffectEvent } from 'react';
import { StyleSheet, View } from 'react-native';
import { Path, Svg } from 'react-native-svg';
import type { PictureSource } from '@/platform/Picture';
import { AnimatedHeight } from './AnimatedHeight';

interface Props {
  /** Text that the code contains. */
  value: string;
  size?: number;
  bgColor?: LiteralColor;
  fgColor?: LiteralColor;
  /** If true, a spinner is shown instead of the code. */
  loading?: boolean;
  /** Called once, after the first render. */
  onLoad: () => void;
  /** Called if the text is too long for a QR code. */
  onError?: (error: unknown) => void;
  /** Picture in the middle of the code. */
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
  const reportLoad = useEffectEvent(onLoad);
  useEffect(() => reportLoad(), []);
  const code = draw(value);
  const reportError = useEffectEvent(() => onError?.(code.error));
  const undrawable = code.error ? value : '';
  useEffect(() => {
    if (undrawable) reportError();
  }, [undrawable]);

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

/**
 * Width of the empty border on each side of the code, in modules (the small squares of a QR code). The box around the
 * code adds some more empty space.
 */
const MARGIN = 2;

/**
 * Texts longer than this, in characters, get less error correction. Otherwise their modules would be too small for a
 * camera.
 */
const LONG = 150;

/**
 * Returns the code as one SVG path, with a square for each dark module. Thanks to error correction, the code stays
 * readable with a quarter of it covered, or a seventh if the text is long. The logo covers less than that.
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
