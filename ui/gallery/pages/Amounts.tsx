/*
 * Shows the amount entry step with a working amount, followed by static samples of tiles, a button
 * selector and number pads. The typed amount is a single string in state: AmountStep receives it
 * and reports keys, deletions, percentages and currency switches through callbacks, which write
 * the next string back. The samples below it share none of that state.
 */
import { useState } from 'react';
import { showToast } from '@/platform/toast';
import { convertTokenToCurrency } from '@/utils/amounts';
import { AmountStep, ButtonSelector, SelectorTiles } from '../../amountEntry';
import { View } from '../../kit';
import { NumPad } from '../../numpad/NumPad';
import { ScreenSize } from '../../tokens';
import { Sample } from '../Sample';

const BITCOIN = { id: '2', value: '1.23456789', icon: '', name: 'Bitcoin', abbr: 'BTC', price: 61234.56, precision: 8 };

const RECIPIENTS = [
  { value: 1, icon: 'notebook', testID: 'address-button' },
  { value: 2, icon: 'copy', testID: 'copy-button' },
  { value: 3, icon: 'pay', testID: 'qrcode-button' },
] as const;
const SPEEDS = ['Low', 'Standard', 'High'];

export function Amounts() {
  // The amount is kept as text so that an unfinished entry such as 0. survives between keys, and
  // '0' stands for an empty entry. Typing 5 replaces the lone zero and gives 5, while a dot is
  // appended and gives 0. instead. Deleting the last character of 5 leaves an empty string, which
  // falls back to 0.
  const [amount, setAmount] = useState('0');
  return (
    <>
      <View height={ScreenSize.height - 120}>
        <AmountStep
          selectedToken={BITCOIN}
          amount={amount}
          currency="USD"
          currencySymbol="$"
          onChangeAmount={(_, key) => setAmount((typed) => (typed === '0' && key !== '.' ? key : typed + key))}
          onDeleteAmount={() => setAmount((typed) => typed.slice(0, -1) || '0')}
          onClearAmount={() => setAmount('0')}
          setPercentage={(fraction, inCurrency) => {
            // The balance is text and has to become a number first: a fraction of 0.5 gives
            // 0.617283945.
            const part = String(Number(BITCOIN.value) * fraction);
            setAmount(inCurrency ? convertTokenToCurrency(part, BITCOIN.price) : part);
          }}
          onCurrencyTabChange={() => setAmount('0')}
          toastDisableCurrency={(token) => showToast(`${token} doesn't have price.`)}
        />
      </View>
      <Sample name="SelectorTiles">
        <SelectorTiles options={RECIPIENTS} onItemPress={() => {}} hasClipboardValue borderRadius={4} />
        <View height={8} />
        <SelectorTiles
          options={SPEEDS.map((label) => ({ label, value: label }))}
          itemSelected="Standard"
          onItemPress={() => {}}
        />
      </Sample>
      <Sample name="ButtonSelector">
        <ButtonSelector itemsList={SPEEDS} selectedItem="Standard" allowChangeCurrency />
      </Sample>
      <Sample name="NumPad, for a PIN and disabled">
        <NumPad onChange={showToast} onDelete={() => showToast('Delete')} pointerEvents="none" />
        <NumPad onChange={showToast} onDelete={() => {}} hasDot disabled />
      </Sample>
    </>
  );
}
