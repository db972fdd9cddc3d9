import { setting } from '@/config/settings';
import { deviceOS } from '@/platform/device';

/** The partner's page on which a payment is made; afterwards it leads to the success address. */
export const checkoutUrl = (paymentId: string) =>
  `${setting('SIMPLEX_REDIRECT_URL')}?payment_id=${paymentId}&redirect_url=${setting(
    deviceOS === 'ios' ? 'SIMPLEX_SUCCESS_IOS' : 'SIMPLEX_SUCCESS_ANDROID',
  )}`;
