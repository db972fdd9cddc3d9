/** The memo or destination tag that the receiver may need; nothing where the chain knows none. */
import type { CoinId } from '@wallet-sdk/coins';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translator';
import { readClipboard } from '@/platform/clipboard';
import { needMemoInput } from '@/services/chains/sendRules';
import { MemoInput } from './MemoInput';

interface Props {
  /** The receiver's. */
  family: CoinId;
  /** Whose texts. */
  texts: 'send.step2' | 'swap' | 'buyCrypto.selectDepositAddress';
  value: string;
  /** Empty when nothing is wrong. */
  memoError: string;
  onChange: (memo: string) => void;
  onHandleClickInfo: () => void;
  testID?: string;
  style?: StyleProp<ViewStyle>;
}

export function MemoField({ family, texts, onChange, testID = 'swap-memo-input', style, ...input }: Props) {
  if (!needMemoInput(family)) return null;
  return (
    <View style={style}>
      <MemoInput
        {...input}
        label={t(`${texts}.memo`)}
        placeholder={t(`${texts}.memoInputPlaceholder`)}
        inputMessage={t(`${texts}.memoInputMessage`)}
        onChangeInput={onChange}
        onPaste={async () => onChange(await readClipboard().catch(() => ''))}
        testID={testID}
      />
    </View>
  );
}
