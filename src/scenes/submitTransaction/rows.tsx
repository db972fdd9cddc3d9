/** The rows of the screen `SubmitTransaction`. Each has a label on the left and its value on the right. */
import { ActivityIndicatorStyled, Text, View } from '@ui/kit';
import type { Color } from '@ui/theme';
import type { FontSizeStep } from '@ui/tokens';
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';

/** @public */
export const RowView = ({ children, testID }: { children: ReactNode; testID?: string }) => (
  <View
    vertical
    align="center"
    justify="space-between"
    background="common.secondaryBackground"
    style={styles.row}
    testID={testID}
  >
    {children}
  </View>
);

const Label = ({ children }: { children: string }) => (
  <Text size="smaller" color="common.quietText" style={styles.label}>
    {children}
  </Text>
);

interface DetailRowProps {
  title: string;
  text: string | number;
  isAddress?: boolean;
  textSize?: FontSizeStep;
}

export const DetailRow = ({ title, text, isAddress, textSize = isAddress ? 'xsmall' : 'smaller' }: DetailRowProps) => (
  <RowView>
    <Label>{title}</Label>
    <Text size={textSize} align="right" style={styles.value}>
      {text}
    </Text>
  </RowView>
);

export const DataRow = ({ data }: { data: string }) => (
  <RowView>
    <Label>{t('submitTransaction.data')}</Label>
    <Text size="xsmall" align="right" style={styles.value}>
      {data}
    </Text>
  </RowView>
);

export type LegResult = 'SUCCESS' | 'FAIL';

const RESULT_COLORS: Record<LegResult, Color> = { SUCCESS: 'common.successText', FAIL: 'common.errorText' };

/** Shows the state of one half of a token purchase: the payment in TRX, or the delivery of the tokens. */
export const ExchangeRow = ({
  title,
  loading,
  result,
}: {
  title: string;
  loading: boolean;
  result: LegResult | null;
}) => (
  <RowView>
    <Label>{title}</Label>
    {loading ? (
      <ActivityIndicatorStyled size="small" />
    ) : (
      <Text size="xsmall" align="right" color={result ? RESULT_COLORS[result] : 'common.text'}>
        {result ?? 'Waiting...'}
      </Text>
    )}
  </RowView>
);

export const SubmitLoader = () => (
  <View flex={1} align="center" justify="center" testID="submit-transaction-loader">
    <ActivityIndicatorStyled size="large" />
  </View>
);

const styles = StyleSheet.create({
  row: { borderRadius: 3, paddingVertical: 20, paddingHorizontal: 15, marginBottom: 1, gap: 12 },
  label: { flexShrink: 0, maxWidth: '60%' },
  /** Long addresses and data wrap onto several lines. */
  value: { flexShrink: 1, minWidth: 0, maxWidth: '70%' },
});
