/** The phone's keyboard: which field it types into, and which views it covers. */
import type { Device } from './device';
import type { View } from './native/viewManager';
import type { App } from './run';
import type { Path } from './screen/seen';

const HEIGHT = 270;

export function createKeyboard({ os, width, height }: Device, app: () => App) {
  const top = height - HEIGHT;
  const place = (screenY: number) => ({ screenX: 0, screenY, width, height: HEIGHT });
  const event = { duration: 250, easing: 'keyboard', startCoordinates: place(height), endCoordinates: place(top) };
  let field: View | undefined;

  const isThere = (view: View) => app().frameOf(view) !== undefined;

  /** Opens the keyboard for a field, or closes it if no field is given. */
  function focus(next?: View) {
    if (field?.tag === next?.tag) return;
    const before = field;
    field = next;
    if (before && isThere(before)) app().views.emit(before, 'topBlur');
    if (next) app().views.emit(next, 'topFocus');
    if (Boolean(before) === Boolean(next)) return;
    const what = next ? 'Show' : 'Hide';
    if (os === 'ios') app().emit(`keyboardWill${what}`, event);
    app().emit(`keyboardDid${what}`, event);
  }

  /**
   * Returns whether the keyboard covers a view. If the view lies in a scroll view that ends above the keyboard, the
   * phone scrolls the view into sight. The view then counts as covered only if it is taller than the scroll view.
   *
   * On an iPhone, `automaticallyAdjustKeyboardInsets` makes a scroll view end above the keyboard.
   */
  function covers(path: Path) {
    const edge = (view?: View) => {
      const frame = view && app().frameOf(view);
      return frame ? frame.y + frame.height : 0;
    };
    const scrolls = path.findLast(({ type, props }) => /ScrollView$/.test(type) && props.scrollEnabled !== false);
    if (!scrolls) return edge(path.at(-1)) > top;
    const adjusts = os === 'ios' && scrolls.props.automaticallyAdjustKeyboardInsets === true;
    const lower = adjusts ? Math.min(edge(scrolls), top) : edge(scrolls);
    const { y = 0 } = app().frameOf(scrolls) ?? {};
    const { height: needed = 0 } = app().frameOf(path.at(-1) as View) ?? {};
    return lower > top ? edge(path.at(-1)) > top : lower - y < needed;
  }

  /** Returns whether the keyboard is open. Closes it first if its field has been removed. */
  function isOpen() {
    if (field && !isThere(field)) focus();
    return field !== undefined;
  }

  return { focus, covers, isOpen };
}
