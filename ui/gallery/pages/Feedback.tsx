/*
 * Shows dialogs, toasts, spinners, cards and balloons, most of them opened or started by a press.
 * The AlertModal is part of the page and follows a flag in state, whereas alerts, action sheets
 * and toasts are started by calling platform functions. A second flag, raised by load and lowered
 * by a timer, drives the sync buttons and the refresh control together.
 */
import { useState } from 'react';
import { ScrollView } from 'react-native';
import { showActionSheet, showAlert } from '@/platform/dialogs';
import { showToast } from '@/platform/toast';
import { SecondaryButton } from '../../buttons';
import { AlertModal, GradientCard, InfoBalloon, SyncButton, ThemedRefreshControl } from '../../feedback';
import { HorizontalSpacer, Row, Text, VerticalSpacer, View } from '../../kit';
import { Sample } from '../Sample';

export function Feedback() {
  // AlertModal stays in the tree and follows this flag. Its own button has to lower it again
  // through onPress, otherwise the modal would be told to stay shown.
  const [isModalShown, setModalShown] = useState(false);
  // Shared by both sync buttons and the pull-to-refresh list, so starting one of them makes the
  // others show loading as well.
  const [isLoading, setLoading] = useState(false);
  const load = () => {
    setLoading(true);
    // After 2500 ms the flag drops and the refresh control gets refreshing as false. Without this
    // step it would keep being told that a refresh is running.
    setTimeout(() => setLoading(false), 2500);
  };
  // Neither button has a handler of its own, so choosing Erase here erases nothing. The styles
  // tell the dialog which choice cancels and which one destroys.
  const askToErase = () =>
    showAlert({
      title: 'Erase the wallet?',
      message: 'Without its twelve words nobody can restore it.',
      buttons: [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Erase', style: 'destructive' },
      ],
      cancelable: true,
    });
  // cancelIndex counts from zero, so 2 points at Cancel, the third option. It has to move along
  // when options are added before Cancel or reordered.
  const askForSource = () =>
    showActionSheet({
      title: 'Pay an invoice',
      options: ['Scan a code', 'Choose a picture', 'Cancel'],
      cancelIndex: 2,
    });

  // The list sits in a view with a fixed height of 120, which gives it a scroll area of its own
  // inside the page; the refresh control hangs on that inner ScrollView.
  return (
    <>
      <Sample name="AlertModal, alerts, action sheets and toasts">
        <Row wrap="wrap" justify="center">
          <SecondaryButton onPress={() => setModalShown(true)}>AlertModal</SecondaryButton>
          <HorizontalSpacer />
          <SecondaryButton onPress={() => showToast('Address copied')}>Toast</SecondaryButton>
        </Row>
        <VerticalSpacer />
        <Row wrap="wrap" justify="center">
          <SecondaryButton onPress={askToErase}>Alert</SecondaryButton>
          <HorizontalSpacer />
          <SecondaryButton onPress={askForSource}>Action sheet</SecondaryButton>
        </Row>
        <AlertModal
          showModal={isModalShown}
          title="What is a memo?"
          message={
            <Text font="regular" size="smaller" lineHeight={22} align="center">
              Exchanges tell their customers apart by it. Without the right memo your coins may be lost.
            </Text>
          }
          buttonText="Got it"
          onPress={() => setModalShown(false)}
        />
      </Sample>
      <Sample name="SyncButton: press it; the second has no press">
        <Row align="center">
          <SyncButton loading={isLoading} onPress={load} />
          <SyncButton loading={isLoading} size={30} />
        </Row>
      </Sample>
      <Sample name="ThemedRefreshControl: pull the list, or turn the wheel against its upper end">
        <View height={120} background="common.secondaryBackground" borderRadius={8}>
          <ScrollView refreshControl={<ThemedRefreshControl refreshing={isLoading} onRefresh={load} />}>
            {['TRX', 'BTC', 'ETH', 'LTC', 'XRP', 'BNB'].map((name) => (
              <Text key={name} padding={12}>
                {name}
              </Text>
            ))}
          </ScrollView>
        </View>
      </Sample>
      <Sample name="GradientCard">
        <GradientCard padding={24}>
          <Text color="white">On the primary gradient</Text>
        </GradientCard>
        <VerticalSpacer size="medium" />
        <GradientCard padding={24} useAngle angle={124} disabled>
          <Text color="white">At 124 degrees, disabled</Text>
        </GradientCard>
        <VerticalSpacer size="medium" />
        <GradientCard padding={24} colors="common.gradient.defaultDarkGradient" boxShadow="" elevation={0}>
          <Text>From a path, without a shadow</Text>
        </GradientCard>
      </Sample>
      <Sample name="InfoBalloon">
        <InfoBalloon text="Your wallet is made of twelve words. Whoever knows them owns your coins, so write them down and keep them to yourself." />
      </Sample>
    </>
  );
}
