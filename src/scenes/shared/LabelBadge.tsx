import { CVIcon, Text, View } from '@ui/kit';
import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet } from 'react-native';

interface Props {
  content: ReactNode;
  bg?: ComponentProps<typeof View>['background'];
  textColor?: ComponentProps<typeof Text>['color'];
  /** Shows a check mark beside the label, for example for a verified token. */
  guarantee?: boolean;
  /** Shown after the label, to distinguish items that have the same name. */
  id?: string;
}

/** Small label with a coloured background. */
export const LabelBadge = ({
  content,
  bg = 'common.secondaryBackground',
  textColor = 'common.text',
  guarantee,
  id,
}: Props) => (
  <View background={bg} style={styles.badge}>
    {typeof content === 'string' ? (
      <Text size="xsmall" numberOfLines={1} color={textColor}>
        {content}
      </Text>
    ) : (
      content
    )}
    {id && (
      <Text size="tiny" numberOfLines={1} ellipsizeMode="middle" color={textColor}>
        {`#${id}`}
      </Text>
    )}
    {guarantee && <CVIcon name="check" size={15} color="common.weirdGreen" style={styles.mark} />}
  </View>
);

const styles = StyleSheet.create({
  badge: { borderRadius: 2, paddingHorizontal: 6, paddingVertical: 3, boxShadow: '0 1px 2px rgba(0, 0, 0, 0.2)' },
  mark: { position: 'absolute', left: -8, top: 4 },
});
