/*
 * Shows toggles side by side: two that share one state, two disabled ones, one that answers
 * asynchronously and one with a label.
 */
import { useState } from 'react';
import { Row } from '../../kit';
import { LabeledToggle, Toggle } from '../../toggles';
import { Sample } from '../Sample';

export function Toggles() {
  // Drives three toggles. The second shows `!isOn` and negates its answer, so switching it on
  // stores false and turns the others off.
  const [isOn, setOn] = useState(true);
  return (
    <>
      <Sample name="Toggle">
        <Row justify="space-around">
          <Toggle value={isOn} onSyncPress={setOn} testID="toggle" />
          <Toggle value={!isOn} onSyncPress={(value) => setOn(!value)} />
          <Toggle value disabled />
          <Toggle value={false} disabled />
        </Row>
      </Sample>
      <Sample name="Toggle: asks first, then flips after a second">
        <Toggle onAsyncPress={(decide) => setTimeout(() => decide(true), 1000)} />
      </Sample>
      <Sample name="LabeledToggle">
        <LabeledToggle label="Don't show this again" value={isOn} onSyncPress={setOn} />
      </Sample>
    </>
  );
}
