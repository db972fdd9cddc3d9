/** First screen of card purchases: lists the assets that can be bought, and in a second tab the user's orders. */
import { SyncButton } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { SafeAreaView } from '@ui/kit';
import { ChipSelector } from '@ui/lists';
import { Spacing } from '@ui/tokens';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { push, type ScreenProps } from '@/navigation/open';
import { fetchBannerList } from '@/store/slices/buyCrypto';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { BannerCarousel } from '../shared/BannerCarousel';
import { PaymentHistory } from './PaymentHistory';
import { StepLabel } from './parts';
import { SelectCryptoCurrency } from './SelectCryptoCurrency';

/**
 * Switches between two lists by local state and leads on to the next screens. The chosen tab
 * decides the header as well as the list: the title changes, and the right corner holds the step
 * label while buying, or a spinner while the payment history loads. Picking an asset pushes
 * BuyPayment and picking an order pushes PaymentOrderDetail, each with the picked item as a prop.
 * The banners come from the store and take up room above the tabs only once there are some.
 */
type Tab = 'SelectCryptoCurrency' | 'PaymentHistory';

export default function BuyCrypto({ componentId, goBack }: ScreenProps) {
  const dispatch = useAppDispatch();
  const { bannerList, isLoadindPaymentHistory } = useAppSelector((state) => state.buyCrypto);
  const [selectedTab, setSelectedTab] = useState<Tab>('SelectCryptoCurrency');
  // Requested here and not inside a tab, so that switching between the tabs doesn't request the
  // banners again.
  useEffect(() => {
    void dispatch(fetchBannerList());
  }, [dispatch]);

  // The list that isn't selected is unmounted. PaymentHistory therefore loads its orders again
  // each time the user opens its tab.
  const isBuying = selectedTab === 'SelectCryptoCurrency';
  return (
    <SafeAreaView>
      <NavigationHeader
        title={t(isBuying ? 'buyCrypto.title' : 'buyCrypto.paymentHistory.titleOders')}
        testID="buyCrypto-tabs-title"
        onBack={goBack}
        rightComponent={isBuying ? <StepLabel step="1/4" /> : isLoadindPaymentHistory && <SyncButton loading />}
      />
      {bannerList.length > 0 && <BannerCarousel data={bannerList} />}
      <View style={styles.tabs}>
        <ChipSelector
          items={[
            { value: 'SelectCryptoCurrency', label: t('buyCrypto.tabs.one') },
            { value: 'PaymentHistory', label: t('buyCrypto.tabs.two') },
          ]}
          selected={selectedTab}
          onPress={setSelectedTab}
          width={150}
          size="tiny"
          unselectedColor="common.quietText"
        />
      </View>
      {isBuying ? (
        <SelectCryptoCurrency
          onSelectCryptoCurrency={(selectedCrypto) => push(componentId, 'BuyPayment', { selectedCrypto })}
        />
      ) : (
        <PaymentHistory onSelectOrder={(selectedOrder) => push(componentId, 'PaymentOrderDetail', { selectedOrder })} />
      )}
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({ tabs: { alignItems: 'center', paddingVertical: Spacing.medium } });
