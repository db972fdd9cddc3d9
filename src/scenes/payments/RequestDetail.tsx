/**
 * Last step of a payment request: a card with a QR code for the payer's wallet, and the same content as text for
 * people.
 */
import { Divisory, Text, View } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { useRef } from 'react';
import { StyleSheet, View as ToolkitView } from 'react-native';
import { t } from '@/i18n/translator';
import { useAppSelector } from '@/store/store';
import { invoiceCode } from '@/utils/invoice';
import { Account, BOX_SIZE, CardActions, QRCodeBox } from '../receive/widgets';
import { KeyboardContainer } from '../shared/KeyboardContainer';
import { type Request, toShownAmounts } from './AddValueStep';

/**
 * The card holds the request twice: the QR code carries the amount as it was typed, while the text
 * below it shows the amounts that `toShownAmounts` derives from the same request.
 */
export function RequestDetail({ description, ...request }: Request & { description: string }) {
  const { currentAddress, currentAccountName, selectedAsset } = useAppSelector((state) => state.assetControl);
  const { background } = useTheme().common;
  // `CardActions` reaches the rendered card through this ref. The background and the padding are
  // set on that same view, so they belong to what the ref points to.
  const card = useRef<ToolkitView>(null);
  const address = currentAddress ?? '';
  const { amount, isCurrencySelected, tokenName, price, currency } = request;
  const { amountValue, counterValue } = toShownAmounts(request);
  // The currency tells the payer's wallet how to read `amount`. If 5 was typed with USD selected,
  // the code carries 5 and USD. If it was typed in the asset, the currency is empty and 5 counts
  // units of the asset.
  const code = invoiceCode({
    amount,
    data: description,
    tokenName: selectedAsset.get('name') ?? '',
    tokenId: selectedAsset.get('id') ?? '',
    address,
    currency: isCurrencySelected ? currency : '',
  });
  // Both optional parts avoid leaving a bare value in a `View`, because React Native accepts text
  // only inside `Text`. `price > 0` gives false rather than 0, and an empty description gives null
  // rather than an empty string. Without a price there is no counter value to show.
  return (
    <KeyboardContainer>
      <View paddingX="medium">
        <Account icon={selectedAsset.get('icon')} name={currentAccountName} currentAddress={address} />
      </View>
      <View align="center">
        <ToolkitView ref={card} style={[styles.card, { backgroundColor: background }]}>
          <QRCodeBox value={code} />
          <View width={BOX_SIZE} marginTop={16}>
            <Divisory />
            <Text size="xsmall" color="receive.requestDetail.label" marginTop="small">
              {t('receive.payment')}
            </Text>
            <Text size="medium" color="receive.requestDetail.amount" testID="request-amount">
              {`${amountValue} ${isCurrencySelected ? currency : tokenName}`}
            </Text>
            {price > 0 && (
              <Text size="smaller" font="regular" color="receive.requestDetail.price">
                {`= ${counterValue}`}
              </Text>
            )}
            {description ? (
              <>
                <Text size="xsmall" color="receive.requestDetail.label" marginTop="small">
                  {t('receive.description')}
                </Text>
                <Text size="smaller" font="regular" lineHeight={20} color="receive.requestDetail.description">
                  {description}
                </Text>
              </>
            ) : null}
          </View>
        </ToolkitView>
        <CardActions address={address} card={card} />
      </View>
    </KeyboardContainer>
  );
}

const styles = StyleSheet.create({ card: { padding: 16, alignItems: 'center' } });
