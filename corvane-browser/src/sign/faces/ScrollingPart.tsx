/**
 * Shows content of any length that comes from a page. The content scrolls, and an arrow shows when there is more below.
 */
import { CVIcon, Touchable } from '@ui/kit';
import { type ReactNode, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

/** The arrow is hidden if fewer than this many pixels are left below, which is less than a line. */
const SLACK = 8;

interface Props {
  children: ReactNode;
  moreLabel: string;
}

export function ScrollingPart({ children, moreLabel }: Props) {
  const view = useRef<ScrollView>(null);
  const [height, setHeight] = useState(0);
  const [content, setContent] = useState(0);
  const [offset, setOffset] = useState(0);
  const hasMore = height > 0 && content - height - offset > SLACK;

  return (
    <View style={styles.part}>
      <ScrollView
        ref={view}
        testID="sign-content"
        scrollEventThrottle={32}
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        onContentSizeChange={(_, size) => setContent(size)}
        onScroll={({ nativeEvent }) => setOffset(nativeEvent.contentOffset.y)}
        style={styles.view}
        contentContainerStyle={styles.content}
      >
        {children}
      </ScrollView>
      {hasMore && (
        <Touchable
          aria-label={moreLabel}
          testID="sign-more"
          onPress={() => view.current?.scrollTo({ y: offset + height * 0.8 })}
          hitSlop={12}
          style={styles.more}
        >
          <CVIcon name="arrow-line-down" size={14} color="browser.sign.title" />
        </Touchable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  part: { flexShrink: 1, minHeight: 44 },
  view: { flexShrink: 1 },
  content: { gap: 4 },
  // The arrow has a row of its own below the text, so that it hides none of the text.
  more: { height: 16, alignItems: 'center', justifyContent: 'center' },
});
