/*
 * Runs navigation commands against the single layout that the module holds, and checks what its
 * listeners and `currentLayout` report. Visibility changes are reported only by `draw`, so
 * `visibilityOf` runs a command, draws, and returns what has been collected in `seen`. Before each
 * test, the layout is reset to two tabs with `home` selected.
 */
import { beforeEach, expect, test } from 'vitest';
import * as navigation from './navigation';

const screen = (id: string, props = {}) => ({ id, name: id, props });
const tab = (id: string) => ({ title: '', icon: id, iconSize: 20, testID: id, stack: [screen(id)] });

let seen: string[] = [];
/** Reports the visible screens, as `NavigationView` does each time it has drawn a layout. */
const draw = () => navigation.reportVisibility(navigation.currentLayout());
const visibilityOf = (act: () => Promise<void>) => {
  seen = [];
  return act().then(() => {
    draw();
    return seen;
  });
};
navigation.onVisibilityChange(({ id }, isVisible) => seen.push(`${isVisible ? '+' : '-'}${id}`));

beforeEach(async () => {
  await navigation.setRoot({ tabs: [tab('feed'), tab('home')], selected: 1 });
  // Makes `home` count as visible before the test starts. Otherwise the first push would report
  // only `+balance`, without `-home`.
  draw();
});

test('screens disappear when others cover them and appear again afterwards; overlays hide no screen', async () => {
  expect(await visibilityOf(() => navigation.push('home', screen('balance')))).toEqual(['-home', '+balance']);
  expect(await visibilityOf(() => navigation.showModal({ id: 'm', stack: [screen('send')] }))).toEqual([
    '-balance',
    '+send',
  ]);
  expect(await visibilityOf(() => navigation.showOverlay(screen('pin')))).toEqual(['+pin']);
  // A transparent modal leaves the screen below visible, so there is no `-send`.
  expect(
    await visibilityOf(() => navigation.showModal({ id: 't', stack: [screen('hint')], transparent: true })),
  ).toEqual(['+hint']);
  expect(await visibilityOf(() => navigation.dismissOverlay('pin'))).toEqual(['-pin']);
  // Disappearances are reported before appearances. Both modals were visible, so both are listed.
  expect(await visibilityOf(navigation.dismissAllModals)).toEqual(['-send', '-hint', '+balance']);
});

test('the back key calls the newest listener first, then closes one screen at a time, but never the root', async () => {
  await navigation.showModal({ id: 'm', stack: [screen('list')] });
  await navigation.push('list', screen('detail'));
  const remove = navigation.addBackListener(() => true);
  navigation.handleBack();
  remove();
  // The listener returned true, so the key closed nothing and both screens remain.
  expect(navigation.currentLayout().modals[0]?.stack).toHaveLength(2);
  // `handleBack` doesn't wait for `run`, but `run` has no `await`, so the layout has already
  // changed when it returns.
  expect(navigation.handleBack(), 'closes the detail').toBe(true);
  expect(navigation.handleBack(), 'closes the list').toBe(true);
  expect(navigation.handleBack(), 'closes nothing').toBe(false);
  expect(navigation.currentLayout().modals).toEqual([]);
  await expect(navigation.popToRoot('home')).rejects.toThrow('Nothing to pop');
});

test('`mergeOptions` can select a tab, and `onCommand` reports each command to its listeners', async () => {
  const heard: unknown[] = [];
  const remove = navigation.onCommand((command) => heard.push(command));
  // The index alone selects the tab: 0 is `feed`, although the id is that of `home`.
  await navigation.mergeOptions('home', { currentTabIndex: 0 });
  remove();
  expect(heard).toMatchObject([{ name: 'mergeOptions', componentId: 'home', options: { currentTabIndex: 0 } }]);
  expect(navigation.currentLayout().root).toMatchObject({ selected: 0 });
  await expect(navigation.dismissModal('nothing')).rejects.toThrow('nothing');
});
