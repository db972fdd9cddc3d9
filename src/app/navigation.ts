/** The ways in which screens are shown. */
import { logError } from '@/config/logging';
import * as navigation from '@/platform/navigation/navigation';
import { scenes } from '@/scenes/scenes';
import { onceInAWhile } from '@/utils/onceInAWhile';

type Props = Record<string, unknown>;

/** Closes a modal, then tells whoever opened it. A second press, while it fades, finds nothing to close. */
const closing =
  (modalId: string, { goBack }: Props) =>
  async (...given: unknown[]) => {
    if (!navigation.currentLayout().modals.some(({ id }) => id === modalId)) return;
    await navigation.dismissModal(modalId);
    if (typeof goBack === 'function') goBack(...given);
  };

function showScene(name: string, props: Props = {}, { transparent = false } = {}) {
  const id = `${name}.modal`;
  navigation.showModal({ id, transparent, stack: [{ id, name, props: { ...props, goBack: closing(id, props) } }] });
}

/** One screen over the others. */
export const modalScene = onceInAWhile(showScene);

/** For a screen that only other modals open: a quick press there is no second tap on what opened them. */
export const modalOverModal = onceInAWhile(showScene);

/** A stack's screens share it; they reach the stack by the id of its first screen. */
export class StackState {
  readonly rootId: string;

  constructor(rootName: string) {
    this.rootId = `Component-${rootName}`;
  }

  navigate = (name: string, props: Props = {}) => {
    const id = `Component-${name}`;
    return navigation.push(this.rootId, { id, name, props: this.getProps(props, id) });
  };

  /** Closes a screen while it is the top one: a second press, while it fades, finds nothing to close. */
  private close = async (id: string) => {
    if (navigation.topOf(this.rootId)?.id === id) await tryPop(navigation.pop, id);
  };

  getProps = (props: Props = {}, id = this.rootId): Props => ({
    goBack: () => this.close(id),
    navigate: this.navigate,
    scenes,
    ...props,
  });
}

/** A stack of screens over the others, beginning with this one. */
export const openStackModal = onceInAWhile((name: string, props: Props = {}) => {
  const id = `${name}.stackModal`;
  const stack = new StackState(name);
  const rootProps = { ...stack.getProps(props), goBack: closing(id, props) };
  navigation.showModal({ id, stack: [{ id: stack.rootId, name, props: rootProps }] });
});

async function tryPop(pop: (componentId: string) => Promise<void>, componentId: string) {
  try {
    await pop(componentId);
  } catch (error) {
    if ((error as Error).message !== 'Nothing to pop') logError('pelora_swap_try_pop_to_root', error);
  }
}

/** Back to the first screen of the stack that holds the component. */
export const tryPopToRoot = (componentId: string) => tryPop(navigation.popToRoot, componentId);
