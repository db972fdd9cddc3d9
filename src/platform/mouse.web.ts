/**
 * Lets users scroll horizontal rows by dragging them with the mouse, as with a finger, because many mice can't scroll
 * sideways.
 */

/** Pixels that the mouse must move before this counts as dragging. A shorter movement is a click. */
const MIN_DRAG = 6;
/** Fraction of a page's width that must be dragged. Otherwise the row returns to the same page. */
const MIN_TURN = 0.2;
const TURN_TIME = 400;

const isSelectable = (element: Element) => getComputedStyle(element).userSelect === 'text';

function findRow(target: Element) {
  for (let element: Element | null = target; element; element = element.parentElement) {
    const isRow = element.scrollWidth > element.clientWidth && /auto|scroll/.test(getComputedStyle(element).overflowX);
    if (isRow) return element as HTMLElement;
  }
  return null;
}

/**
 * Scrolls to a whole page after a drag, in a row that is divided into pages of the same width. The browser's own scroll
 * snapping is off until the animation ends, because it would jump to the nearest page immediately.
 */
function turnPage(row: HTMLElement, pulled: number) {
  const width = row.firstElementChild?.firstElementChild?.clientWidth;
  if (width) {
    const page = Math.round(row.scrollLeft / width + Math.sign(pulled) * (0.5 - MIN_TURN));
    row.scrollTo({ left: page * width, behavior: 'smooth' });
  }
  setTimeout(() => row.style.removeProperty('scroll-snap-type'), TURN_TIME);
}

function startDrag(down: PointerEvent) {
  const target = down.target as Element;
  const row = down.pointerType === 'mouse' && down.button === 0 && !isSelectable(target) ? findRow(target) : null;
  if (!row) return;
  const isPaged = getComputedStyle(row).scrollSnapType !== 'none';
  const from = row.scrollLeft;
  const drag = new AbortController();
  const { signal } = drag;
  let isPulled = false;

  const move = ({ clientX }: PointerEvent) => {
    const way = down.clientX - clientX;
    isPulled ||= Math.abs(way) >= MIN_DRAG;
    if (!isPulled) return;
    if (isPaged) row.style.scrollSnapType = 'none';
    row.scrollLeft = from + way;
  };
  const endDrag = () => {
    drag.abort();
    if (!isPulled) return;
    if (isPaged) turnPage(row, row.scrollLeft - from);
    // Ignores the click event that the browser sends when the mouse button is released after a drag. Otherwise the
    // element under the mouse would be pressed.
    const ignored = new AbortController();
    window.addEventListener('click', (click) => click.stopPropagation(), { capture: true, signal: ignored.signal });
    setTimeout(() => ignored.abort());
  };
  window.addEventListener('pointermove', move, { signal });
  window.addEventListener('pointerup', endDrag, { signal });
  window.addEventListener('pointercancel', endDrag, { signal });
  // Prevents the browser from dragging a picture out of the page instead of scrolling the row.
  window.addEventListener('dragstart', (event) => event.preventDefault(), { signal });
}

export const dragWithMouse = () => window.addEventListener('pointerdown', startDrag);
