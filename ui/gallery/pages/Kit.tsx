/*
 * Lays out the basic building blocks of the kit in fixed states: triggers, token images, buttons,
 * a form input with its messages, badges, dividers, cards and the empty view. There is no state,
 * and presses have no effect, so what is on screen depends on the props written here and on the
 * theme. Error is imported as ErrorText so that the global Error keeps its meaning in this module.
 */
import bitcoin from '@/assets/coins/btc.svg';
import tron from '@/assets/coins/trx.svg';
import usdt from '@/assets/coins/usdt.svg';
import {
  ActivityIndicatorStyled,
  Badge,
  BadgeStatus,
  BorderButton,
  Button,
  ButtonRadius,
  Card,
  CVIcon,
  Divisory,
  DropTrigger,
  Empty,
  Error as ErrorText,
  FormButton,
  FormInput,
  Gradient,
  HorizontalSpacer,
  InputError,
  Item,
  LightButton,
  PlusButton,
  Row,
  Text,
  TokenImage,
  VerticalSpacer,
  View,
  Warning,
} from '../../kit';
import { Sample } from '../Sample';

/**
 * One shared handler for the samples that take onPress, so they can be pressed without doing
 * anything.
 */
const nothing = () => {};

/**
 * The third TokenImage gets image data inline that cannot be loaded, which brings up the fallback
 * without depending on a network. sourceFamily adds the mark of the chain a token lives on, here
 * Tron for Tether, and is left out for Bitcoin. The Empty view stands in a parent with a height of
 * 240, because the surrounding page scrolls and gives it no height of its own to fill.
 */
export const Kit = () => (
  <>
    <Sample name="DropTrigger">
      <DropTrigger name="Bitcoin" icon={bitcoin} price={64213.5} onPress={nothing} testID="select-asset" />
      <VerticalSpacer size="medium" />
      <DropTrigger name="Tether USD" icon={usdt} sourceFamily={tron} onPress={nothing} />
    </Sample>
    <Sample name="TokenImage: loaded, with its chain, and one that cannot be loaded">
      <Row>
        <TokenImage source={bitcoin} />
        <HorizontalSpacer size="big" />
        <TokenImage source={usdt} sourceFamily={tron} />
        <HorizontalSpacer size="big" />
        <TokenImage source={{ uri: 'data:image/png;base64,AAAA' }} />
      </Row>
    </Sample>
    <Sample name="Buttons of the kit">
      <Row align="center" wrap="wrap">
        <Button onPress={nothing} background="common.secondaryBackground">
          Button
        </Button>
        <HorizontalSpacer />
        <ButtonRadius onPress={nothing}>Radius</ButtonRadius>
        <HorizontalSpacer />
        <PlusButton onPress={nothing}>
          <CVIcon name="add" size={12} color="white" />
        </PlusButton>
      </Row>
      <VerticalSpacer />
      <LightButton paddingY="small" onPress={nothing}>
        <Text color="white">LightButton</Text>
      </LightButton>
      <VerticalSpacer />
      <BorderButton onPress={nothing}>
        <Text>BorderButton</Text>
      </BorderButton>
      <VerticalSpacer />
      <FormButton onPress={nothing}>
        <Text color="white">FormButton</Text>
      </FormButton>
    </Sample>
    <Sample name="FormInput, with what may stand under it">
      <FormInput placeholder="Type your twelve words" multiline height={90} aria-label="Words" />
      <InputError>This word is not in the list</InputError>
      <ErrorText>This went wrong</ErrorText>
      <Warning>This may go wrong</Warning>
    </Sample>
    <Sample name="Badges, lines and a spinner">
      <Row align="center" justify="space-between">
        <Badge background="balance.tokenInfo.webButtons">
          <Text size="mediumTiny" color="white">
            Transfer
          </Text>
        </Badge>
        <BadgeStatus color="#37DD72">
          <CVIcon name="check" size={16} color="balance.transactionList.badgeStatusIcon" />
        </BadgeStatus>
        <ActivityIndicatorStyled />
        <Divisory vertical size={20} />
      </Row>
      <VerticalSpacer size="medium" />
      <Divisory />
      <Item padding={12}>
        <Text>Item</Text>
      </Item>
    </Sample>
    <Sample name="Card and Gradient">
      <Card>
        <Text color="white">Card</Text>
      </Card>
      <VerticalSpacer />
      <Gradient style={{ height: 40, borderRadius: 8 }} />
    </Sample>
    <Sample name="Empty">
      <View height={240}>
        <Empty text="There are no transactions yet." />
      </View>
    </Sample>
  </>
);
