/*
 * Shows the older versions of the kit components inside their own Container, without state and
 * with presses that do nothing.
 */
import bitcoin from '@/assets/coins/btc.svg';
import { Container, DropTrigger, Empty, Item, NumKey, Text, TokenImage } from '../../legacyKit';
import { Colors, theme } from '../../tokens';
import { Sample } from '../Sample';

const nothing = () => {};

/**
 * The two Text samples are a pair: the first takes its colour from a theme token and changes with
 * the theme, while the second has a literal colour and keeps it.
 */
export const LegacyKit = () => (
  <Container>
    <Sample name="Text: follows the theme only with a token of the theme">
      <Text color={theme.primaryText}>theme.primaryText</Text>
      <Text color="#A1A3D2">#A1A3D2</Text>
    </Sample>
    <Sample name="TokenImage and Item">
      <TokenImage source={bitcoin} />
      <Item padding={8}>
        <Text greyBlue>Item</Text>
      </Item>
    </Sample>
    <Sample name="NumKey">
      <NumKey background={Colors.dusk} onPress={nothing}>
        <Text>7</Text>
      </NumKey>
    </Sample>
    <Sample name="DropTrigger">
      <DropTrigger name="Bitcoin" icon={bitcoin} price={64213.5} onPress={nothing} />
    </Sample>
    <Sample name="Empty">
      <Empty text="Nothing here" />
    </Sample>
  </Container>
);
