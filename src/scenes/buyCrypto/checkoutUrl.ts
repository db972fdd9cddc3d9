import { setting } from '@/config/settings';
import { deviceOS } from '@/platform/device';

/** Returns the URL of the payment partner's checkout page. After the payment, that page redirects to `redirect_url`. */
export const checkoutUrl = (paymentId: string) =>
  `${setting('SIMPLEX_REDIRECT_URL')}?payment_id=${paymentId}&redirect_url=${setting(
    deviceOS === 'ios' ? 'SIMPLEX_SUCCESS_IOS' : 'SIMPLEX_SUCCESS_ANDROID',
  )}`;
