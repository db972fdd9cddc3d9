/** Tests for the news, the request for a review, and links that open the wallet. */
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { Reply } from '../sandbox/types';
import { SMALL_DARK, saveScreenshot, test } from './harness';
import { confirmWithPin, enterAmount, openBalance, placeOf, press, restoreWallet, see, shown, typePin } from './steps';

const FAILURE = 'Sorry! Error when fetching data.';

/**
 * The exact title keeps an article from matching when its text merely contains the title.
 */
const article = (page: Page, title: string) =>
  page.locator('[data-testid^=news-]').filter({ has: page.getByText(title, { exact: true }) });

/** Scrolls until the target is visible and the list has stopped moving. A press on a moving list would only stop it. */
async function scrollTo(page: Page, target: Locator) {
  // The wheel scrolls whatever is under the pointer. This point lies inside both the normal and
  // the small screen, whose height is 640.
  await page.mouse.move(200, 600);
  // Each poll either finds the target or scrolls 2000 pixels further, which gives the list time to
  // render between attempts. An element outside the viewport can count as visible too, so it is
  // scrolled into view afterwards.
  const scroll = async () => {
    const isFound = await target.isVisible();
    if (!isFound) await page.mouse.wheel(0, 2000);
    return isFound;
  };
  await expect.poll(scroll).toBe(true);
  await target.scrollIntoViewIfNeeded();
  await page.evaluate(
    () =>
      new Promise((resolve) => {
        // Resolves after 200 ms without a scroll event. An event after 150 ms restarts the timer,
        // so the wait then ends after 350 ms at the earliest.
        let rest = setTimeout(resolve, 200);
        const wait = () => {
          clearTimeout(rest);
          rest = setTimeout(resolve, 200);
        };
        // Scroll events of inner elements don't bubble up to the window, so the listener has to
        // catch them in the capture phase.
        window.addEventListener('scroll', wait, true);
      }),
  );
}

test('news are loaded page by page, can be filtered by token, and each can be read', async ({
  openWallet,
  sandbox,
  errors,
}) => {
  const page = await openWallet();
  await restoreWallet(page);
  // Set before the feed is opened, so that its very first request fails.
  sandbox.steer('/cms', new Reply(503));
  await page.getByTestId('menu-feed-button').click();
  await page.getByText(FAILURE).waitFor();
  // A failed request must not look like an empty list.
  expect(await page.getByText('No news yet').count()).toBe(0);
  sandbox.release();
  await shown(page, 'sync-button').click();
  await article(page, 'Pelora 4.1.9 is here').waitFor();
  await page.getByText(FAILURE).waitFor({ state: 'detached' });
  // The 503 replies were provoked, and `openWallet` fails the test at its end if any error is
  // left. Errors from here on count again.
  errors.length = 0;
  await saveScreenshot(page, 'feed');

  const more = page.getByText('LOAD MORE');
  await scrollTo(page, more);
  // At the end of the first page, this article must not be loaded yet.
  expect(await article(page, 'How we test a release').count()).toBe(0);
  await more.click();
  await scrollTo(page, article(page, 'Frozen TRX: what three days really means'));

  await page.getByRole('radio', { name: 'LTC' }).click();
  // Waits until the filter has taken effect, so that the next press hits the filtered list.
  await article(page, 'Pelora 4.1.9 is here').waitFor({ state: 'detached' });
  await article(page, 'Litecoin passes a quiet milestone').click();
  await page.getByText('Steady networks make little news.').waitFor();
  await saveScreenshot(page, 'article');
  await page.getByTestId('article-author').click();
  await page.frameLocator('iframe').getByText('The Daily Block').first().waitFor();
  await page.getByTestId('browser-footer-go-home-btn').click();
  await see(page, /^Steady networks make little news\./);
  await page.goBack();
  // Pressing the selected token again removes the filter, so the other articles return.
  await page.getByRole('radio', { name: 'LTC' }).click();
  await article(page, 'Pelora 4.1.9 is here').waitFor();
});

test('an article with a video can be scrolled', async ({ openWallet }) => {
  const page = await openWallet(SMALL_DARK);
  await restoreWallet(page);
  await page.getByTestId('menu-feed-button').click();
  await article(page, 'Pelora 4.1.9 is here').click();
  const video = page.getByTestId('article-video');
  // A button inside the frame shows that the player has loaded.
  await video.frameLocator('iframe').getByRole('button').waitFor();
  await scrollTo(page, video);
  const { y, height } = await placeOf(video);
  // The lower edge of the video must be on the screen: with y = 300 and a height of 200, it is at
  // 500, within the 640 available.
  expect(y + height).toBeLessThanOrEqual(SMALL_DARK.height);
});

test("a payment link opens its coin after the PIN is entered, or says that the wallet lacks the token, and a reload doesn't open it again", async ({
  openWallet,
}) => {
  const page = await openWallet();
  await restoreWallet(page);
  // The token's name stays DOGE in both links below. Only `tokenId` differs, so it decides whether
  // the coin is found.
  const invoice = { address: 'DRnp', amount: '5', data: 'Rent', tokenName: 'DOGE', currency: 'USD' };
  const start = async (tokenId: string) => {
    // Opening the address loads the wallet anew, so it asks for the PIN before it handles the
    // link.
    await page.goto(`/qrcode?${new URLSearchParams({ ...invoice, tokenId })}`);
    await typePin(page);
  };
  await start('12');
  // The payment screen may cover the balance screen, so the text needn't be visible.
  await page.getByTestId('balance-family-select').filter({ hasText: 'DOGE' }).waitFor({ state: 'attached' });
  await start('unknown');
  await page.getByText('DOGE is not in your token list').waitFor();
  await press(page, 'OK');
  // A reload doesn't open the link again.
  await page.reload();
  await typePin(page);
  // The home screen appears instead of the payment or the message.
  await page.getByTestId('home-amount-value').waitFor();
});

test("the wallet asks for a review after a transfer, and says when the review can't be sent", async ({
  openWallet,
  sandbox,
  errors,
}) => {
  const page = await openWallet();
  // `openContext` registers a handler on each page that closes this dialog. It would close the
  // dialog under test as well.
  await page.removeLocatorHandler(page.getByTestId('review-close'));
  await restoreWallet(page);
  await openBalance(page, 'ETH');
  await enterAmount(page, '0.1');
  const next = shown(page, 'send-next-button');
  await shown(page, 'send-to-text-input').fill('0x58A57ed9d8d624cBD12e2C467D34787555bB1b25');
  await next.click();
  await next.click();
  await confirmWithPin(page);
  await see(page, 'SUCCESS');
  await page.goBack();
  // The question must wait until the user returns to the home screen.
  expect(await page.getByText('Do you like Pelora?').count()).toBe(0);
  await page.getByTestId('menu-home-button').click();

  await page.getByText('Do you like Pelora?').waitFor();
  const forward = page.getByRole('button', { name: 'Next' });
  // No rating is chosen yet, so the user can't continue.
  expect(await forward.isEnabled()).toBe(false);
  await page.getByRole('radio', { name: '5/5' }).click();
  await saveScreenshot(page, 'review');
  await forward.click();
  // Chosen in the order Fees, Speed, but expected in the request as Speed, Fees: the order of the
  // presses doesn't matter.
  await page.getByTestId('button-selector-Fees').click();
  await page.getByTestId('button-selector-Speed').click();
  await page.getByPlaceholder('What went wrong').fill('Lovely');
  await saveScreenshot(page, 'review-reasons');

  const SERVICES = '/services/saveReviews';
  sandbox.steer(SERVICES, new Reply(503));
  await press(page, 'Send');
  await page.getByText('Your review could not be sent').waitFor();
  errors.length = 0;
  sandbox.release();
  // Nothing is filled in again, so the form must have kept the rating and the reasons after the
  // failure.
  await press(page, 'Send');
  await page.getByText(/share your review/).waitFor();
  // The last request is the second attempt, the one that succeeded.
  expect(JSON.stringify(sandbox.requests(SERVICES).at(-1)?.body)).toContain('"options":["Speed","Fees"]');
  await press(page, 'Close');
  await page.getByText('Thank you!').waitFor({ state: 'detached' });
});
