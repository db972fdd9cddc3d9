// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';

vi.mock('../device', () => ({ deviceOS: 'ios' }));
const { InSight, openInTurn, tellTouch, useTurn } = await import('./windows');

beforeEach(() => void vi.useFakeTimers());
const pass = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

test('a share sheet that never tells its end holds up nothing once the screens are touched', async () => {
  openInTurn(() => new Promise(() => {}));
  const open = vi.fn(async () => 'opened');
  const next = openInTurn(open);
  await pass(60_000);
  expect(open).not.toHaveBeenCalled();
  tellTouch();
  await pass(1000);
  expect(await next).toBe('opened');
  await pass(1000);
});

const turns: Record<string, ReturnType<typeof useTurn>> = {};
function Window({ name }: { name: string }) {
  turns[name] = useTurn(true);
  return null;
}

test('a window that was refused lets others go first, and asks again; one that goes with its screen, too', async () => {
  const { render } = renderer();
  const shown = () => Object.entries(turns).flatMap(([name, { isShown }]) => (isShown ? [name] : []));
  await render([<Window key="1" name="first" />, <Window key="2" name="second" />]);
  await pass(100);
  expect(shown()).toEqual(['first']);
  await pass(4000);
  expect(shown()).toEqual(['second']);
  turns.second?.onShow();
  await pass(10_000);
  expect(shown()).toEqual(['second']);

  await render([<Window key="1" name="first" />]);
  delete turns.second;
  await pass(1000);
  expect(shown()).toEqual(['first']);
  turns.first?.onShow();
  await render([]);
  await pass(5000);
});

test('a window whose screen is covered holds up no other, and comes back with it', async () => {
  const { render } = renderer();
  const show = (isCovered: boolean) =>
    render([
      <InSight key="1" value={!isCovered}>
        <Window name="covered" />
      </InSight>,
      isCovered && <Window key="2" name="above" />,
    ]);
  await show(true);
  await pass(10);
  expect([turns.covered?.isShown, turns.above?.isShown]).toEqual([false, true]);
  turns.above?.onShow();
  await show(false);
  await pass(2000);
  expect(turns.covered?.isShown).toBe(true);
});
