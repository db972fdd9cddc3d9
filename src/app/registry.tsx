/** Every screen of the app, under its name. */

import { SafeAreaView } from '@ui/kit';
import type { ComponentType } from 'react';
import { registerComponent } from '@/platform/navigation/navigation';
import { AddAccountMenu } from '@/scenes/accounts/AddAccountMenu';
import { CreateAccount } from '@/scenes/accounts/CreateAccount';
import { AddressBookScreen } from '@/scenes/addressbook/AddressBookScreen';
import { ContactFormScreen } from '@/scenes/addressbook/ContactForm';
import { BalanceSceneWrapper } from '@/scenes/balance/BalanceScreen';
import { BuyCrypto } from '@/scenes/buyCrypto/BuyCrypto';
import { BuyPayment } from '@/scenes/buyCrypto/BuyPayment';
import { PaymentOrderDetail } from '@/scenes/buyCrypto/PaymentOrderDetail';
import { TransactionDetails } from '@/scenes/details/TransactionDetails';
import { Article } from '@/scenes/feed/Article';
import { Feed } from '@/scenes/feed/Feed';
import { Home } from '@/scenes/home/Home';
import { RateTokenScreen } from '@/scenes/market/RateTokenScreen';
import { AddBiometryScreen } from '@/scenes/onboarding/AddBiometryScreen';
import { AddReferralCodeScreen } from '@/scenes/onboarding/AddReferralCodeScreen';
import { CreateSeedScreen } from '@/scenes/onboarding/CreateSeedScreen';
import { FirstTimeScreen } from '@/scenes/onboarding/FirstTimeScreen';
import { PrivacyPolicyScreen } from '@/scenes/onboarding/PrivacyPolicyScreen';
import { SeedRestoreScreen } from '@/scenes/onboarding/SeedRestoreScreen';
import { VerifySeed } from '@/scenes/onboarding/VerifySeed';
import { QRCodePayment } from '@/scenes/payments/QRCodePayment';
import { RequestScreen } from '@/scenes/payments/RequestScreen';
import { ScanPayScreen } from '@/scenes/payments/ScanPayScreen';
import { AllTokens } from '@/scenes/pickers/AllTokens';
import { SelectAccounts, SelectAccountsPay } from '@/scenes/pickers/SelectAccounts';
import { PinScreen } from '@/scenes/pin/PinScreen';
import { ReceiveScreen } from '@/scenes/receive/ReceiveScreen';
import { FreezeScreen } from '@/scenes/resources/FreezeScreen';
import { SubmitFreezeScreen } from '@/scenes/resources/SubmitFreezeScreen';
import { UnfreezeScreen } from '@/scenes/resources/UnfreezeScreen';
import { scenes } from '@/scenes/scenes';
import { SecurityModal } from '@/scenes/security/SecurityModal';
import { SendScreen } from '@/scenes/send/SendScreen';
import { TransactionResultScreen } from '@/scenes/send/TransactionResultScreen';
import { AboutScreen } from '@/scenes/settings/AboutScreen';
import { BackupWalletScreen } from '@/scenes/settings/BackupWalletScreen';
import { ReferralScreen } from '@/scenes/settings/ReferralScreen';
import { SeedSaveScreen } from '@/scenes/settings/SeedSaveScreen';
import { SettingsScreen } from '@/scenes/settings/SettingsScreen';
import { StakingDetails } from '@/scenes/staking/StakingDetails';
import { StakingHome } from '@/scenes/staking/StakingHome';
import { StakingStepOne } from '@/scenes/staking/StakingStepOne';
import { StakingSubmitClaim, StakingSubmitUnfreeze, StakingSubmitWithdraw } from '@/scenes/staking/StakingSubmit';
import { StakingWithdraw } from '@/scenes/staking/StakingWithdraw';
import { SelectAssetModal } from '@/scenes/swap/SelectAssetModal';
import { SwapConfirmation } from '@/scenes/swap/SwapConfirmation';
import { SwapFinish } from '@/scenes/swap/SwapFinish';
import { SwapScreen } from '@/scenes/swap/SwapScreen';
import { DistributionScreen } from '@/scenes/tokens/DistributionScreen';
import { TokenFilterScreen } from '@/scenes/tokens/TokenFilterScreen';
import { SubmitVotesScreen } from '@/scenes/votes/SubmitVotesScreen';
import { VotesScreen } from '@/scenes/votes/VotesScreen';
import { LoadingScreen } from './LoadingScreen';
import { NotHereYet } from './NotHereYet';
import { StatusMessage } from './StatusMessage';

/** A screen's module runs when the screen is first shown. */
type Loaded<Props> = () => ComponentType<Props>;

/** Within the part of the display that nothing covers, under the maker's message when there is one. */
function registerScreen<Props extends object>(name: string, load: Loaded<Props>) {
  // The name is tied to a wrapper, and load is called inside it, so registering reads nothing from
  // the screen's module. load runs again on each render and must return the same component every
  // time: with a new one, React would unmount the screen and lose its state.
  registerComponent(name, (props: Props) => {
    const Screen = load();
    // The message and the screen are siblings within the safe area. The props go to the screen
    // alone, so StatusMessage has to find what it shows by itself.
    return (
      <SafeAreaView>
        <StatusMessage />
        <Screen {...props} />
      </SafeAreaView>
    );
  });
}

/** For screens that take care of the whole display themselves. */
function registerCustomScreen<Props extends object>(name: string, load: Loaded<Props>) {
  // The same late load without the frame. A screen registered this way has to keep clear of
  // notches and system bars itself, and gets no StatusMessage from here.
  registerComponent(name, (props: Props) => {
    const Screen = load();
    return <Screen {...props} />;
  });
}

/**
 * Has to run before one of these screens is shown, because layouts, modals and overlays refer to a
 * screen by its name and not by its component. The names come from scenes here and in the openers,
 * so a changed value there keeps both sides in step. A new screen needs an entry here as well as
 * its opener.
 */
export function registerScreens() {
  // Without the frame, so no status message appears above the loading screen.
  registerCustomScreen(scenes.loadingID, () => LoadingScreen);
  registerScreen(scenes.notHereYetID, () => NotHereYet);
  // One component serves both PIN overlays, the one that confirms an operation and the one that
  // locks the wallet. They differ in the overlay's id and in the props they are given.
  registerScreen(scenes.pinID, () => PinScreen);

  registerScreen(scenes.privacyPolicyID, () => PrivacyPolicyScreen);
  registerScreen(scenes.firstTimeID, () => FirstTimeScreen);
  registerScreen(scenes.createSeedID, () => CreateSeedScreen);
  // Unlike the onboarding screens around it, this one fills the whole display, so it is registered
  // without the frame. SecurityModal below is treated the same way.
  registerCustomScreen(scenes.verifySeed, () => VerifySeed);
  registerScreen(scenes.seedRestoreID, () => SeedRestoreScreen);
  registerScreen(scenes.addReferralCode, () => AddReferralCodeScreen);
  registerScreen(scenes.addBiometry, () => AddBiometryScreen);
  registerCustomScreen(scenes.securityModal, () => SecurityModal);

  // homeName is what the layout looks the component up by. homeId is something else: the id of the
  // screen on the home tab, which tryPopToRoot and mergeOptions are given.
  registerScreen(scenes.homeName, () => Home);
  registerScreen(scenes.balanceName, () => BalanceSceneWrapper);
  // Both account pickers come from the same module but need a name each, since a name leads to one
  // component. openSelectAccounts shows this first one.
  registerCustomScreen(scenes.selectAccounts, () => SelectAccounts);
  registerCustomScreen(scenes.selectAccountsPay, () => SelectAccountsPay);
  registerCustomScreen(scenes.allTokens, () => AllTokens);
  registerScreen(scenes.transactionDetailID, () => TransactionDetails);
  // Opened by the 'rateToken' action of the balance screen, as the first screen of a stack.
  registerCustomScreen(scenes.rateToken, () => RateTokenScreen);
  registerScreen(scenes.tokenSearchID, () => TokenFilterScreen);
  registerCustomScreen(scenes.distributionID, () => DistributionScreen);

  // This menu is handed the function that opens CreateAccount, the next entry. Both are modals of
  // their own, so the new one lies over the menu.
  registerScreen(scenes.insertAccountID, () => AddAccountMenu);
  registerScreen(scenes.createAccountID, () => CreateAccount);
  registerScreen(scenes.addressBookID, () => AddressBookScreen);
  // Transaction details are handed the opener of this form, so it can appear above them as well as
  // on its own.
  registerScreen(scenes.formContactID, () => ContactFormScreen);

  registerScreen(scenes.sendID, () => SendScreen);
  // Fills the whole display, while the send screen that is handed its opener sits in the frame.
  // The same result screen also follows QR code payments and staking, which get that opener too.
  registerCustomScreen(scenes.transactionResultID, () => TransactionResultScreen);
  registerCustomScreen(scenes.receive, () => ReceiveScreen);
  registerCustomScreen(scenes.request, () => RequestScreen);
  registerScreen(scenes.scanPayID, () => ScanPayScreen);
  registerCustomScreen(scenes.qrcodePayment, () => QRCodePayment);

  // openers.ts opens this screen as the start of a stack. It has no function for the unfreeze and
  // submit screens below; a stack's navigate can push those by name.
  registerScreen(scenes.freezeID, () => FreezeScreen);
  registerScreen(scenes.unfreezeID, () => UnfreezeScreen);
  registerScreen(scenes.submitFreeze, () => SubmitFreezeScreen);
  // Starts a stack of its own under the 'votes' action. As with freezing, the submit screen has no
  // opener and can be pushed by name.
  registerScreen(scenes.voteID, () => VotesScreen);
  registerScreen(scenes.submitVotesID, () => SubmitVotesScreen);

  // Staking has two ways in: openStakingModal starts a stack with this screen, and the balance
  // screen's 'staking' action starts one with StakingWithdraw, after putting the token and the
  // account into the store.
  registerScreen(scenes.stakingID, () => StakingHome);
  registerScreen(scenes.stakingWithdrawID, () => StakingWithdraw);
  registerScreen(scenes.stakingStepOneID, () => StakingStepOne);
  registerScreen(scenes.stakingDetailsID, () => StakingDetails);
  // The three submit screens share a module but not a name. A stack builds a screen's id from its
  // name, so two steps under one name would also share an id, and pushing the second over the
  // first would add no screen.
  registerScreen(scenes.stakingSubmitClaimID, () => StakingSubmitClaim);
  registerScreen(scenes.stakingSubmitUnfreezeID, () => StakingSubmitUnfreeze);
  registerScreen(scenes.stakingSubmitWithdrawID, () => StakingSubmitWithdraw);

  // The swap screen is registered by name, like home and feed. The asset list and the confirmation
  // open as stacks of their own above it.
  registerScreen(scenes.swapName, () => SwapScreen);
  registerScreen(scenes.selectAssetList, () => SelectAssetModal);
  registerScreen(scenes.swapConfirmation, () => SwapConfirmation);
  registerScreen(scenes.swapFinish, () => SwapFinish);

  // The screens for buying are all registered without the frame. The first two are opened as
  // stacks and are handed openCheckout, which closes the modals once the page is open; the order
  // detail has no function in openers.ts.
  registerCustomScreen(scenes.buyCryptoID, () => BuyCrypto);
  registerCustomScreen(scenes.BuyPaymentID, () => BuyPayment);
  registerCustomScreen(scenes.PaymentOrderDetailID, () => PaymentOrderDetail);

  registerScreen(scenes.feedName, () => Feed);
  // Receives the article's fields directly as props, not as one article object.
  registerScreen(scenes.articleID, () => Article);

  registerScreen(scenes.settingsID, () => SettingsScreen);
  registerScreen(scenes.referralID, () => ReferralScreen);
  registerScreen(scenes.aboutID, () => AboutScreen);
  // This screen and SeedSaveScreen each start a stack of their own, so going back from them closes
  // that stack and shows what lay beneath.
  registerScreen(scenes.backupWalletID, () => BackupWalletScreen);
  registerScreen(scenes.seedSaveID, () => SeedSaveScreen);
}
