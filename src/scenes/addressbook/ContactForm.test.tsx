// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { ACCOUNT_TYPE, COIN } from '@wallet-sdk/coins';
import { act, type ComponentProps } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openAccountsStore } from '@/wallet/accountsStore';
import { Contact, openContactsStore } from '@/wallet/contactsStore';
import ContactFormScreen from './ContactForm';

/**
 * The first address belongs to an account of the user, the second to a saved contact, and the
 * third to neither. All are in mixed case, the normal form for this chain.
 */
const OWN = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
const KNOWN = '0x1dF62f291b2E969fB0849d99D9Ce41e2F137006e';
const FREE = '0x2c7536E3605D9C16a7a3D7b1898e529396a65c23';

/**
 * Both stores are filled once, when the module loads. The tests can share the entries in any order
 * because the form itself never saves anything.
 */
const savings = { id: `3-${OWN}`, address: OWN, family: COIN.ETH, name: 'Savings', alias: '@savings' };
openAccountsStore().save({ ...savings, type: ACCOUNT_TYPE.MNEMONIC, hide: false, showOnHome: true, createdAt: 1 });
openContactsStore().save(new Contact('Bob Smith', KNOWN, '@bob_smith', COIN.ETH));

// The form delays its checks. With fake timers, the tests decide exactly when a check starts.
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/**
 * Renders the form for a new contact unless `properties` says otherwise, and returns its two
 * fields with helpers to type, wait, submit and read the errors.
 */
async function formWith(properties: Partial<ComponentProps<typeof ContactFormScreen>> = {}) {
  const { page, press, render } = renderer();
  const onSubmit = vi.fn();
  await render(
    <ContactFormScreen
      family={COIN.ETH}
      type="ADD"
      componentId="form"
      onSubmit={onSubmit}
      goBack={async () => {}}
      {...properties}
    />,
  );
  // Relies on the order in the form: the name field comes first, then the address field.
  const [name, address] = page.querySelectorAll('input, textarea') as unknown as [HTMLInputElement, HTMLInputElement];
  const type = (field: HTMLInputElement, text: string) =>
    act(() => {
      // React tracks the value through a property on the element itself. Calling the setter of the
      // prototype bypasses it, so that React notices a difference when the event arrives. After a
      // plain assignment it would ignore the event.
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, text);
      field.dispatchEvent(new Event('input', { bubbles: true }));
    });
  return {
    address,
    name,
    onSubmit,
    type,
    submit: () => press('contact-submit-button'),
    // The asynchronous variant also lets promises settle between timers, so the results of the
    // checks are rendered when this returns.
    wait: (time: number) => act(() => vi.advanceTimersByTimeAsync(time)),
    // Lists the messages from top to bottom. A field without an error renders no alert, so it adds
    // no empty entry.
    errors: () => [...page.querySelectorAll('[role=alert]')].map(({ textContent }) => textContent),
  };
}

const [BAD_NAME, TAKEN_NAME, BAD_ADDRESS, TAKEN_ADDRESS] = [
  expect.stringContaining('must start with a letter'),
  expect.stringContaining('Names in your address book must be unique'),
  expect.stringContaining('double check for typos'),
  expect.stringContaining('choose a different address'),
];

// Each row has exactly one fault, so a single message is expected. The names also cover a clash
// with an account instead of a contact. Among the addresses, one changed letter case breaks the
// checksum, and the saved address in lower case must still be recognized as taken.
test.for([
  ['8 Bob', FREE, [BAD_NAME]],
  ['B'.repeat(33), FREE, [BAD_NAME]],
  ['BOB smith', FREE, [TAKEN_NAME]],
  ['savings', FREE, [TAKEN_NAME]],
  ['Ana', '0x2c7536E3605D9', [BAD_ADDRESS]],
  ['Ana', FREE.replace('D', 'd'), [BAD_ADDRESS]],
  ['Ana', 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE', [BAD_ADDRESS]],
  ['Ana', KNOWN.toLowerCase(), [TAKEN_ADDRESS]],
  ['Ana', OWN, [TAKEN_ADDRESS]],
] as const)('a contact named %s with the address %s is refused', async ([name, address, expected]) => {
  const form = await formWith();
  await form.type(form.name, name);
  await form.type(form.address, address);
  await form.wait(300);
  expect(form.errors()).toEqual(expected);
  await form.submit();
  expect(form.onSubmit).not.toHaveBeenCalled();
});

test('a contact can only be saved once the latest input was checked, and is saved with its address in normal form', async () => {
  const form = await formWith();
  await form.type(form.name, ' Ana Lima ');
  await form.type(form.address, ` ${FREE.toLowerCase()}`);
  // One millisecond before the delay of 300 ends, nothing has been checked yet, so the button must
  // still be disabled. The single millisecond after the first attempt completes the delay.
  await form.wait(299);
  await form.submit();
  expect(form.onSubmit).not.toHaveBeenCalled();
  await form.wait(1);
  await form.submit();
  // The spaces around the name are gone, the alias is derived from the trimmed name, and the
  // lower-case address has its mixed case back.
  const contact = { name: 'Ana Lima', alias: '@ana_lima', address: FREE, family: COIN.ETH };
  expect(form.onSubmit.mock.calls).toEqual([[contact]]);
});

test('an edited contact keeps its address, and may keep its name with another letter case', async () => {
  const form = await formWith({ type: 'EDIT', name: 'Bob Smith', address: KNOWN });
  expect(form.address.readOnly).toBe(true);
  await form.type(form.name, 'Savings');
  await form.wait(300);
  expect(form.errors()).toEqual([TAKEN_NAME]);
  await form.type(form.name, 'bob smith');
  // There is no wait before this: the contact's own name is recognized during rendering and needs
  // no delayed check.
  await form.submit();
  expect(form.onSubmit.mock.lastCall?.[0]).toMatchObject({ name: 'bob smith', address: KNOWN });
});
