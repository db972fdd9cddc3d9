/*
 * Shows the button components in their states: plain, loading, disabled, with a badge, and joined
 * in pairs. Two pieces of state make it interactive. One flag drives the spinner of the first
 * gradient button, and one string records which fee option is selected. The remaining buttons have
 * fixed props.
 */
import { useState } from 'react';
import { GradientButton, LegacyGradientButton, OptionButton, SecondaryButton } from '../../buttons';
import { Row, Text, VerticalSpacer } from '../../kit';
import { Sample } from '../Sample';

/**
 * These names serve as React keys, as captions and as the values compared with the selected fee,
 * so they must stay unique.
 */
const FEES = ['Low', 'Standard', 'High'];
/**
 * Gives samples a press handler without any effect. It sits outside the component, so its identity
 * stays the same between renders.
 */
const nothing = () => {};

export function Buttons() {
  const [isLoading, setLoading] = useState(false);
  // The start value must be spelled exactly like an entry of FEES. Selection is a strict
  // comparison, so with another spelling no option would have the gradient border until one is
  // pressed.
  const [fee, setFee] = useState('Standard');
  const load = () => {
    // The flag goes up before the timer starts, so the press shows at once. The timer then lowers
    // it after 2000 ms, in place of real work.
    setLoading(true);
    setTimeout(() => setLoading(false), 2000);
  };
  // The Yes and Certainly not buttons drop the radius on the sides where they meet, so together
  // they read as one split button. Further down, a Row with flex 1 around each fee option gives
  // the three of them equal shares of the width.
  return (
    <>
      <Sample name="GradientButton: press it">
        <GradientButton text="Create wallet" loading={isLoading} onPress={load} testID="create-wallet" />
        <VerticalSpacer />
        <GradientButton text="Disabled" disabled />
        <VerticalSpacer />
        <GradientButton text="Loading and disabled" loading disabled />
        <VerticalSpacer />
        <GradientButton text="Confirm votes" badgeValue={3} color="common.gradient.goldGradient" />
        <VerticalSpacer />
        <GradientButton text="A caption that is much too long for one line shrinks until it fits" />
        <VerticalSpacer />
        <Row>
          <GradientButton full text="Yes" rightRadius={0} />
          <GradientButton full text="Certainly not" leftRadius={0} color="common.gradient.blueGradient" />
        </Row>
        <VerticalSpacer />
        <GradientButton text="Small, 200 wide" size="small" width={200} textSize="tiny" />
      </Sample>
      <Sample name="SecondaryButton">
        <SecondaryButton onPress={nothing}>White paper</SecondaryButton>
        <VerticalSpacer />
        <SecondaryButton onPress={nothing} full>
          As wide as its parent
        </SecondaryButton>
        <VerticalSpacer />
        <SecondaryButton onPress={nothing} full loading badgeValue={12}>
          Loading
        </SecondaryButton>
        <VerticalSpacer />
        <SecondaryButton onPress={nothing} disabled>
          Disabled
        </SecondaryButton>
      </Sample>
      <Sample name="OptionButton">
        <Row>
          {FEES.map((name) => (
            <Row key={name} flex={1}>
              <OptionButton
                small
                textSize="xsmall"
                gradientBorders={fee === name}
                background="common.secondaryBackground"
                onPress={() => setFee(name)}
              >
                {name}
              </OptionButton>
            </Row>
          ))}
        </Row>
        <VerticalSpacer />
        <OptionButton gradient textSize="small" textColor="white">
          Filled
        </OptionButton>
        <VerticalSpacer />
        <OptionButton large gradientBorders colors="common.gradient.goldGradient">
          <Text>An element</Text>
        </OptionButton>
      </Sample>
      <Sample name="LegacyGradientButton">
        <LegacyGradientButton text="I agree" onPress={nothing} />
        <VerticalSpacer />
        <LegacyGradientButton text="Two of five colours" multiColumnButton={{ x: 0, y: 4 }} loading badgeValue="1" />
        <VerticalSpacer />
        <LegacyGradientButton text="Secondary" secondary />
      </Sample>
    </>
  );
}
