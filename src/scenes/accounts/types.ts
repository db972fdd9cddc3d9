import type { NewAccountRequest } from '@/wallet/secretsController';

export type AddAccountType = NewAccountRequest['type'];

export interface CreateAccountOptions {
  type: AddAccountType;
  /** Shows the new account, under the screens that lead to it. */
  navigateToBalance: (name: string, props?: object) => Promise<void> | void;
}
