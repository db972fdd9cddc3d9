/*
 * Shows the parts of a send summary with sample values: totals, fee details, addresses, error
 * boxes, contacts and tabs. Amounts and fees are passed in ready made and nothing is computed or
 * sent. The one interactive part is the tab view, whose index lives in state.
 */
import { COIN } from '@wallet-sdk/coins';
import { useState } from 'react';
import { FEES_PRIORITY } from '@/config/constants';
import { Text, View } from '../../kit';
import {
  Badge,
  ContactItem,
  CustomTabs,
  DetailsTokenSection,
  ErrorText,
  ItemWrapper,
  RetryErrorBox,
  TotalAmount,
  WholeAddress,
} from '../../sendSummary';
import { Sample } from '../Sample';

/**
 * Used both as the token sent and as the token that pays the fee. The sample fee agrees with its
 * parts: a gas price of 30 gwei times a limit of 21000 is 630000 gwei, or 0.00063 ETH.
 */
const ETHER = { abbr: 'ETH', precision: 18 };
/**
 * The title doubles as the key, so titles must differ.
 */
const ROUTES = ['Contacts', 'Accounts'].map((title) => ({ key: title, title }));

export function SendSummary() {
  // CustomTabs does not own its position: it reports a change through onIndexChange and moves when
  // the new index comes back in navigationState. The index counts into ROUTES, so 0 is Contacts
  // and 1 is Accounts.
  const [index, setIndex] = useState(0);
  return (
    <>
      <Sample name="TotalAmount">
        <TotalAmount value="1,250.5" token="TRX" />
      </Sample>
      <Sample name="DetailsTokenSection">
        <DetailsTokenSection
          amount="1.5"
          willReceive={1.499}
          token={ETHER}
          feeToken={ETHER}
          family={COIN.ETH}
          selectedFee={FEES_PRIORITY.CUSTOM}
          selectedFeeLabel="Custom"
          estimatedFee="0.00063"
          customFee={{ gasPrice: { value: '30' }, gasLimit: { value: '21000' }, nonce: { value: '1234' } }}
          tryToSendMax
          itemStyles={{ marginBottom: 4 }}
        />
      </Sample>
      <Sample name="ItemWrapper">
        <ItemWrapper label="To" labelTransform="uppercase">
          <Text size="xsmall">TBkuEX…f7i4sv</Text>
        </ItemWrapper>
      </Sample>
      <Sample name="WholeAddress">
        <ItemWrapper label="To">
          <WholeAddress address="bc1p5cyxnuxmeuwuvkwfem96lqzszd02n6xdcjrs20cac6yqjjwudpxqkedrcr" />
        </ItemWrapper>
      </Sample>
      <Sample name="ErrorText, RetryErrorBox, Badge">
        <ErrorText>This address is not valid.</ErrorText>
        <View height={50} background="common.secondaryBackground" borderRadius={8}>
          <Badge animation="fadeIn">
            <Text color="white">!</Text>
          </Badge>
        </View>
        <RetryErrorBox message="Sorry! Error when fetching data." />
      </Sample>
      <Sample name="ContactItem" wide>
        <ContactItem name="Ana" alias="@ana" address="TBkuEXDawx2KhWvUK75rfkiJJF3wT7i4sv" />
        <ContactItem name="Exchange" address="0xdAC17F958D2ee523a2206206994597C13D831ec7" />
      </Sample>
      <Sample name="CustomTabs" wide>
        <CustomTabs
          title="Send to"
          onBackPress={() => {}}
          navigationState={{ index, routes: ROUTES }}
          onIndexChange={setIndex}
        />
      </Sample>
    </>
  );
}
