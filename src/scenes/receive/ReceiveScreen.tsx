/** Shows the current account's address as a QR code, with buttons to copy and to share it. */
import { NavigationHeader } from '@ui/header';
import { Divisory, SafeAreaView, View } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View as ToolkitView } from 'react-native';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { useAppSelector } from '@/store/store';
import { KeyboardContainer } from '../shared/KeyboardContainer';
import { Account, CardActions, QRCodeBox } from './widgets';

/**
 * Milliseconds for which the spinner stays after the first render of the code.
 */
const LOADING = 1000;

export default function ReceiveScreen({ goBack }: ScreenProps) {
  const { currentAddress, currentAccountName, selectedAsset } = useAppSelector((state) => state.assetControl);
  // Without a selected account the address is an empty string, because the components below
  // require text.
  const address = currentAddress ?? '';
  const { background } = useTheme().common;
  const [loading, setLoading] = useState(true);
  // Points to the view that is shared as a picture. The view has its own background and padding,
  // so these belong to it as well.
  const card = useRef<ToolkitView>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // The ref is read when the screen closes, not when it opens, so the cleanup finds the timer that
  // was started in between.
  useEffect(() => () => clearTimeout(timer.current), []);

  return (
    <SafeAreaView>
      <NavigationHeader title={t('receive.title')} onBack={goBack} />
      <KeyboardContainer>
        <View paddingX="medium">
          <Account icon={selectedAsset.get('icon')} name={currentAccountName} currentAddress={address} />
          <Divisory />
        </View>
        <View flex={1} align="center" justify="center">
          <ToolkitView ref={card} style={[styles.card, { backgroundColor: background }]}>
            <QRCodeBox
              value={address}
              loading={loading}
              onLoad={() => {
                // The code reports its first render even while it shows the spinner. Without that,
                // this timer would never start and the spinner would stay.
                timer.current = setTimeout(() => setLoading(false), LOADING);
              }}
            />
          </ToolkitView>
          <CardActions address={address} card={card} />
        </View>
      </KeyboardContainer>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({ card: { padding: 24 } });
