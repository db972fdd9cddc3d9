/**
 * Tests for layouts that are right in a browser but can go wrong on phones: large text, elements of fixed height, and
 * the area around the camera notch.
 */
import { expect } from 'vitest';
import { Reply } from '../../sandbox/types';
import { SYSTEMS, test } from './harness';
import { isText } from './native/viewManager';
import type { Phone } from './phone';
import { last, type Path, textOf } from './screen/seen';
import { type Step, typePin, walk } from './steps';

const SHOP = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';

/**
 * Two lines count as overlapping only if they share more points than this, because the boxes of neighbouring lines
 * overlap a little.
 */
const LINE_SPACING = 6;

/**
 * Returns the texts that overlap each other. Compares only texts of the same scroll view, because scroll views may move
 * their texts below other parts of the screen.
 */
function overlaps(phone: Phone) {
  // Looks from the innermost view outwards, so the nearest scroll view decides. Texts outside any
  // scroll view get undefined and are compared with one another.
  const partOf = (path: Path) => path.findLast(({ type }) => /ScrollView$/.test(type));
  // A text nested in another one is skipped, because it lies within the lines of the outer text
  // and could be reported as overlapping it.
  const texts = phone.seen().filter((path) => isText(last(path)) && !path.slice(0, -1).some(isText));
  const placed = texts.flatMap((path) => {
    const frame = phone.frameOf(last(path));
    const text = textOf(last(path));
    return frame && text.trim() ? [{ ...frame, text, part: partOf(path)?.tag }] : [];
  });
  // Comparing each text only with those after it reports a pair once and never pairs a text with
  // itself.
  return placed.flatMap((one, index) =>
    placed.slice(index + 1).flatMap((other) => {
      // The shared width is the smaller right edge minus the larger left edge. With x 10 and width
      // 100 against x 90 and width 50, that is 110 - 90 = 20. It is negative if the boxes lie
      // apart.
      const width = Math.min(one.x + one.width, other.x + other.width) - Math.max(one.x, other.x);
      const height = Math.min(one.y + one.height, other.y + other.height) - Math.max(one.y, other.y);
      const isOver = one.part === other.part && width > 1 && height > LINE_SPACING;
      return isOver ? [`${one.text} and ${other.text}, by ${height.toFixed()}`] : [];
    }),
  );
}

/**
 * The entries run in this order on one phone, so each starts on the screen where the one before it
 * ended. The sixth, for example, first leaves what 'home-filter-button' opened.
 */
const SCREENS: readonly (readonly Step[])[] = [
  ['menu-home-button'],
  ['menu-feed-button'],
  ['menu-swap-button'],
  ['menu-settings-button'],
  ['menu-home-button', 'home-filter-button'],
  ['navigation-header-back-button', 'TRX'],
  ['balance-family-select'],
  ['navigation-header-back-button', 'balance-send-button'],
  ['pin-pad-button-7', 'send-next-button'],
  [['send-to-text-input', SHOP], 'send-next-button'],
];

test.for(SYSTEMS)("texts of twice the size don't overlap on %s", async (os, { openWallet }) => {
  const phone = await openWallet(os);
  phone.device.textScale = 2;
  phone.restart();
  await typePin(phone);
  await phone.see(/^≈ .* USD$/);
  for (const steps of SCREENS) {
    await walk(phone, steps);
    // Polls because the layout may still be changing after the last step. The message names the
    // steps of the failing screen.
    await expect.poll(() => overlaps(phone), { message: steps.join() }).toEqual([]);
  }
});

test.for(SYSTEMS)(
  'the notice about outdated balances covers no text and moves no rows, even with texts of twice the size, on %s',
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    phone.device.textScale = 2;
    // The failing reply must be in place before the restart, so that the app meets it while
    // starting and shows the notice.
    sandbox.steer('/wallet', new Reply(503));
    phone.restart();
    await typePin(phone);
    await phone.see('not-updated');
    const topOfRow = async () => phone.frameOf(last(await phone.see('home-familyItem-0')))?.y;
    const topBefore = await topOfRow();
    expect(overlaps(phone)).toEqual([]);

    sandbox.release();
    await phone.press('not-updated');
    await phone.seeNoMore('not-updated');
    expect(await topOfRow()).toBe(topBefore);
    // Takes all notes off the list and tolerates only those that start with 'handled'.
    expect(phone.notes.splice(0).filter((note) => !note.startsWith('handled'))).toEqual([]);
  },
);

test.for(SYSTEMS)(
  'the button for choosing another account is as high as its texts on %s',
  async (os, { openWallet }) => {
    const phone = await openWallet(os);
    await phone.press('TRX');
    const heightOf = async (what: string) => phone.frameOf(last(await phone.see(what)))?.height;
    await expect.poll(() => heightOf('balance-family-select')).toBeGreaterThan(40);
  },
);

test.for(SYSTEMS)("in landscape, a web page doesn't lie under the notch of %s", async (os, { openWallet }) => {
  const phone = await openWallet(os);
  const { device } = phone;
  Object.assign(device, { width: 844, height: 390, insets: { top: 0, left: 47, right: 47, bottom: 21 } });
  phone.restart();
  await typePin(phone);
  await walk(phone, ['menu-browser-button', 'Exchanges', 'Tidepool']);
  const page = () => phone.seen().find((path) => last(path).type === 'RNCWebView');
  const sides = () => {
    // Without a frame for the page, the defaults give [0, 0], which can't equal the expected
    // sides, so the poll continues.
    const { x = 0, width = 0 } = phone.frameOf(last(page() ?? [])) ?? {};
    return [x, x + width];
  };
  // The right edge is the screen's width minus the right inset: 844 - 47 = 797.
  await expect.poll(sides).toEqual([47, 797]);
});
