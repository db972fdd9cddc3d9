/*
 * Shows text inputs with labels, side content and a number-only mode. Three separate strings in
 * state feed the controlled fields, so editing one leaves the others alone.
 */
import { useState } from 'react';
import { DescriptionInput, LabeledTextInput } from '../../inputs';
import { CVIcon, Touchable, VerticalSpacer } from '../../kit';
import { Sample } from '../Sample';

export function Inputs() {
  // Written by typing and also by the copy icon, which puts in the fixed word Pasted and does not
  // read the clipboard.
  const [text, setText] = useState('');
  const [amount, setAmount] = useState('1234567.891');
  const [note, setNote] = useState('');
  // The search field gets neither a value nor a change handler, so this page does not keep what is
  // typed there.
  return (
    <>
      <Sample name="LabeledTextInput">
        <LabeledTextInput
          label="Account name"
          placeholder="Savings"
          value={text}
          onChangeText={setText}
          rightContent={() => (
            <Touchable onPress={() => setText('Pasted')} aria-label="Paste">
              <CVIcon name="copy" size={20} />
            </Touchable>
          )}
        />
        <VerticalSpacer />
        <LabeledTextInput label="Amount" numbersOnly value={amount} onChangeText={setAmount} align="right" />
        <VerticalSpacer />
        <LabeledTextInput noBorder placeholder="Search tokens" leftContent={() => <CVIcon name="search" size={20} />} />
      </Sample>
      <Sample name="DescriptionInput">
        <DescriptionInput
          label="Description"
          placeholder="What is this payment for?"
          value={note}
          onChangeText={setNote}
        />
      </Sample>
    </>
  );
}
