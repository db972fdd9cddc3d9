/**
 * Asks the user to rate the app: first for stars, then for the reasons, then says thanks. The store's `review` slice
 * decides when to ask.
 */
import { useEffect, useState } from 'react';
import { KeyboardAvoidingView, StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import { deviceOS } from '@/platform/device';
import { Modal } from '@/platform/navigation/Modal';
import { useVisibility } from '@/platform/navigation/useVisibility';
import { showToast, TOAST_LONG } from '@/platform/toast';
import { closeReviewModal, submitReview, updateReviewDate } from '@/store/slices/review';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { Rate } from './Rate';
import { Reason } from './Reason';
import { StrongSubmitReview, SubmitReview } from './thanks';

const BEST = 4;
const DELAY = 400;

/** Opens shortly after the home screen has appeared, if a rating is due. `componentId` is the id of the home screen. */
export function ReviewModal({ componentId }: { componentId: string }) {
  const [isHomeShown, setHomeShown] = useState(false);
  const [showReviewModal, setShowReviewModal] = useState(false);
  useVisibility(componentId, setHomeShown);
  useEffect(() => {
    if (!isHomeShown) return;
    const timer = setTimeout(() => setShowReviewModal(true), DELAY);
    return () => {
      clearTimeout(timer);
      setShowReviewModal(false);
    };
  }, [isHomeShown]);

  const reviewShouldOpen = useAppSelector(({ review }) => review.review.shouldOpen);
  const isOpen = showReviewModal && reviewShouldOpen;
  return (
    <Modal aria-label={t('review.rate.title')} visible={isOpen} transparent animationType="fade" statusBarTranslucent>
      {isOpen && <Steps />}
    </Modal>
  );
}

function Steps() {
  const dispatch = useAppDispatch();
  const [step, setStep] = useState<'rate' | 'reason' | 'thanks'>('rate');
  /** Index of the chosen star: 0 for one star, 4 for five stars. */
  const [rate, setRate] = useState(0);

  async function submit(description: string, reasons: readonly string[]) {
    if (await dispatch(submitReview(rate, description, reasons))) setStep('thanks');
    else showToast(t('review.notSent'), { duration: TOAST_LONG });
  }
  const close = () => dispatch(closeReviewModal());
  const Thanks = rate < BEST ? SubmitReview : StrongSubmitReview;

  return (
    <KeyboardAvoidingView behavior={deviceOS === 'ios' ? 'padding' : 'height'} style={styles.backdrop}>
      {step === 'rate' && (
        <Rate onClose={() => dispatch(updateReviewDate())} onRating={setRate} onBtnPress={() => setStep('reason')} />
      )}
      {step === 'reason' && <Reason onSubmitReview={submit} onBack={() => setStep('rate')} />}
      {step === 'thanks' && <Thanks onClose={close} />}
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  backdrop: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(0, 0, 0, 0.6)' },
});
