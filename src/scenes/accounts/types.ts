/*
 * Takes the account types from the wallet's request, so both stay in step.
 */
import type { NewAccountRequest } from '@/wallet/secretsController';

export type AddAccountType = NewAccountRequest['type'];
