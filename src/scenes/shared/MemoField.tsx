/** Field for the memo or destination tag that a recipient may require. Renders nothing if the chain has no memos. */
import type { CoinId } from '@wallet-sdk/coins';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translator';
import { readClipboard } from '@/platform/clipboard';
import { needMemoInput } from '@/services/chains/sendRules';
import { MemoInput } from './MemoInput';

interface Props {
  /** Chain of the recipient's address. */
  family: CoinId;
  /** Prefix of the text keys. Sending, swapping and buying each have their own texts. */
  texts: 'send.step2' | 'swap' | 'buyCrypto.selectDepositAddress';
  value: string;
  /** Error message below the field. Empty if the memo is valid. */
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
