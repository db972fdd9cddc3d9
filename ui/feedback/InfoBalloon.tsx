/*
 * Draws a hint as an info icon with quiet text beside it, where the text takes the width that is
 * left.
 */
import { CVIcon, Row, Text, View } from '../kit';

interface Props {
  text: string;
  textSize?: 'tiny' | 'small';
  testID?: string;
}

export const InfoBalloon = ({ text, textSize = 'tiny', testID }: Props) => (
  <Row paddingY="small" align="center" testID={testID}>
    <CVIcon name="info-ballon" size={24} color="common.quietText" />
    <View width={10} />
    <Text flex={1} font="regular" size={textSize} color="common.quietText">
      {text}
    </Text>
  </Row>
);
