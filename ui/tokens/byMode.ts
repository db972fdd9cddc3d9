/**
 * Design tokens that differ between the light and the dark theme. Each is a function that takes a component's
 * properties and reads the `theme` among them.
 */
import addressBookDark from '@/assets/pictures/address-book-dark.svg';
import addressBookLight from '@/assets/pictures/address-book-light.svg';
import biometry from '@/assets/pictures/biometry-dark.svg';
import emptyAddressBookDark from '@/assets/pictures/empty-address-book-dark.svg';
import emptyAddressBookLight from '@/assets/pictures/empty-address-book-light.svg';
import faceId from '@/assets/pictures/face-id.svg';
import fingerprint from '@/assets/pictures/fingerprint.svg';
import multipleAccountsDark from '@/assets/pictures/multiple-accounts-dark.svg';
import multipleAccountsLight from '@/assets/pictures/multiple-accounts-light.svg';
import emptyDark from '@/assets/pictures/no-transactions-dark.svg';
import emptyLight from '@/assets/pictures/no-transactions-light.svg';
import securityDark from '@/assets/pictures/security-dark.svg';
import securityLight from '@/assets/pictures/security-light.svg';
import votesDark from '@/assets/pictures/votes.svg';
import votesLight from '@/assets/pictures/votes-light.svg';
import type { GradientColors, LiteralColor } from '@/config/colors';
import type { Mode } from '../theme/palettes';

/**
 * The only property that the tokens read, so the properties of any component with a theme fit.
 */
interface Themed {
  theme: { mode: Mode };
}

/**
 * Takes the two values first and the properties later, so the choice is made anew on each call and
 * follows the theme passed in. With '#fff' and '#0B0B1E', a mode of 'light' gives '#fff', and any
 * other mode gives '#0B0B1E'.
 */
export const byMode =
  <Value>(light: Value, dark: Value) =>
  ({ theme }: Themed) =>
    theme.mode === 'light' ? light : dark;
/**
 * Fixes the type, so that both arguments are checked as colours instead of being inferred as plain
 * strings.
 */
const color = byMode<LiteralColor>;
const gradient = byMode<GradientColors>;

/**
 * Tokens that are the same in both modes are functions too, so callers read every token in the
 * same way. The legacy tokens are built from this table: what is added or changed here shows up
 * there as well, unless it is left out or replaced there.
 */
export const theme = {
  primaryText: color('#000000', '#ffffff'),
  secondaryText: color('#000', '#585A92'),
  background: color('#fff', '#0B0B1E'),
  pink: color('#EE3F71', '#EE3F71'),
  primaryGradient: gradient(['#EE3F71', '#7D3FF1'], ['#EE3F71', '#7D3FF1']),
  transactionCardGradient: gradient(['#444663', '#2d2e46'], ['#444663', '#2d2e46']),
  buttonGradient: gradient(['#DF3678', '#8E33CD'], ['#DF3678', '#8E33CD']),
  addressBook: {
    feature: byMode(addressBookLight, addressBookDark),
    empty: byMode(emptyAddressBookLight, emptyAddressBookDark),
  },
  vote: byMode(votesLight, votesDark),
  empty: byMode(emptyLight, emptyDark),
  security: byMode(securityLight, securityDark),
  biometry: byMode(biometry, biometry),
  fingerprint: byMode(fingerprint, fingerprint),
  faceId: byMode(faceId, faceId),
  multipleAccounts: byMode(multipleAccountsLight, multipleAccountsDark),
};
