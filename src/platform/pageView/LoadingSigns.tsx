import { ActivityIndicator, StyleSheet, View } from 'react-native';

interface Props {
  /** Whether no part of the page is visible yet. Shows a spinner. */
  isWaiting: boolean;
  /** Loading progress from 0 to 1. The progress bar disappears at 1. */
  progress: number;
  activityIndicatorColor?: string;
  progressBarColor?: string;
}

export function LoadingSigns(props: Props) {
  const { isWaiting, progress, activityIndicatorColor = '#ffffff', progressBarColor = '#3F405D' } = props;
  return (
    <>
      {isWaiting && <ActivityIndicator style={styles.indicator} color={activityIndicatorColor} size="large" />}
      {progress < 1 && (
        <View style={[styles.bar, { width: `${Math.max(0.1, progress) * 100}%`, backgroundColor: progressBarColor }]} />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  indicator: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  bar: { position: 'absolute', top: 0, left: 0, height: 3 },
});
