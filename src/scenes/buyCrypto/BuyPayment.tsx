/**
 * Card purchase of one asset: asks for the amount and the receiving address, then opens the partner's checkout page.
 */

import { NavigationHeader } from '@ui/header';
import { SafeAreaView } from '@ui/kit';
import { useState } from 'react';
import { Keyboard } from 'react-native';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { useBackKey } from '@/platform/navigation/useBackKey';
import type { RootState } from '@/store/rootReducer';
import { useAppSelector } from '@/store/store';
import { StepLabel } from './parts';
import { QuoteOrder } from './QuoteOrder';
import { SelectCryptoCurrency } from './SelectCryptoCurrency';
import { SelectDepositAddress } from './SelectDepositAddress';
import type { BuyAsset } from './types';

/**
 * Keeps the chosen asset and the current step in local state and shows one step at a time under a
 * shared header. QuoteOrder is the hub: it leads to the deposit address or to the asset list, and
 * going back from either returns to it. Choosing an asset returns there too. The first step shown
 * is 2/4, because an asset is known from the start, either from the prop or from the wallet.
 */
interface Props extends ScreenProps {
  /** Asset to buy. Defaults to the asset that is selected in the wallet. */
  selectedCrypto?: BuyAsset;
}

const STEPS = { QuoteOrder: '2/4', SelectDepositAddress: '3/4', SelectCryptoCurrency: '1/4' } as const;

/**
 * Copies the wallet's asset map into a plain object and fills the gaps: a missing abbr becomes the
 * name, and a missing name an empty string. Only family has no fallback, so without it the first
 * render throws.
 */
function toBuyAsset(selectedAsset: RootState['assetControl']['selectedAsset']): BuyAsset {
  const name = selectedAsset.get('name') ?? '';
  const family = selectedAsset.get('family');
  if (family === undefined) throw new Error('No asset is selected');
  return {
    id: selectedAsset.get('id') ?? '',
    name,
    abbr: selectedAsset.get('abbr') ?? name,
    family,
    icon: selectedAsset.get('icon') ?? '',
    precision: selectedAsset.get('precision') ?? 0,
  };
}

export default function BuyPayment({ goBack, ...given }: Props) {
  const { selectedAsset } = useAppSelector((state) => state.assetControl);
  // The initializer runs only on mount, so selecting another asset in the wallet later doesn't
  // change a purchase in progress. If the prop is given, toBuyAsset isn't called and can't throw.
  const [selectedCrypto, setSelectedCrypto] = useState(() => given.selectedCrypto ?? toBuyAsset(selectedAsset));
  const [step, setStep] = useState<keyof typeof STEPS>('QuoteOrder');

  function back() {
    Keyboard.dismiss();
    // Steps 1/4 and 3/4 both return to 2/4, and only from there does back leave the screen.
    if (step === 'QuoteOrder') void goBack();
    else setStep('QuoteOrder');
  }
  // The same function as for the header's button, so that both ways back treat the steps alike.
  useBackKey(back);

  return (
    <SafeAreaView>
      <NavigationHeader
        title={t('buyCrypto.title')}
        testID="buyCrypto-title"
        onBack={back}
        rightComponent={<StepLabel step={STEPS[step]} />}
      />
      {step === 'QuoteOrder' && (
        <QuoteOrder
          key={selectedCrypto.id}
          selectedCrypto={selectedCrypto}
          onBtnPress={() => setStep('SelectDepositAddress')}
          onOpenSelectAsset={() => setStep('SelectCryptoCurrency')}
        />
      )}
      {step === 'SelectDepositAddress' && <SelectDepositAddress selectedCrypto={selectedCrypto} />}
      {step === 'SelectCryptoCurrency' && (
        <SelectCryptoCurrency
          onSelectCryptoCurrency={(asset) => {
            // Both updates land in one render, so QuoteOrder mounts with the new asset and never
            // with the previous one.
            setSelectedCrypto(asset);
            setStep('QuoteOrder');
          }}
        />
      )}
    </SafeAreaView>
  );
}
