/** Fake for the native view manager. After every change, React Native passes it the whole tree of views. */
import type { Note, System } from '../device';
import { viewManagerMethods } from './declared';
import { createTwin } from './twins';

export interface Props {
  testID?: string;
  nativeID?: string;
  accessibilityLabel?: string;
  accessibilityState?: { disabled?: boolean; selected?: boolean };
  pointerEvents?: string;
  text?: string;
  [name: string]: unknown;
}

export interface View {
  readonly tag: number;
  readonly type: string;
  readonly props: Props;
  readonly children: View[];
  /** React's internal object for the view. React needs it to find the view that an event is for. */
  readonly instance: unknown;
}

/** Position and size in points. The origin is the screen's top left corner. */
export interface Frame {
  x: number;
  y: number;
  width: number;
  height: number;
}

type Handler = (instance: unknown, type: string, payload: object) => void;
type MeasureCallback = (x: number, y: number, width: number, height: number, left?: number, top?: number) => void;

interface Options {
  os: System;
  note: Note;
  frameOf: (view: View) => Frame;
  onCommit: () => void;
  /** Called when the app sends a view a command, such as "focus" or "scrollTo". */
  onCommand: (view: View, name: string, given: unknown[]) => void;
}

export const isText = ({ type }: View) => /Text$/.test(type) && type !== 'RCTRawText';
export const isField = ({ type }: View) => /TextInput/.test(type);

const findByTag = (views: readonly View[], tag: number): View | undefined =>
  views.find((view) => view.tag === tag) ?? views.map(({ children }) => findByTag(children, tag)).find(Boolean);

export function createViewManager({ os, note, frameOf, onCommit, onCommand }: Options) {
  const roots = new Map<number, View[]>();
  let handler: Handler = () => {};
  let responder: View | undefined;

  function adopt(parent: View, child: View) {
    if (child.type === 'RCTRawText' && !/Text$/.test(parent.type) && child.props.text?.trim()) {
      note('fault', `${JSON.stringify(child.props.text)} stands outside of a text, in ${parent.type}`);
    }
    parent.children.push(child);
    return parent;
  }
  /**
   * Records a problem if Android would draw a text in its own font instead of the app's. Android does that for bold
   * text, because each font that the app loads has only one weight.
   */
  function checkFont(type: string, { fontFamily, fontWeight }: Props) {
    const isBold = fontWeight === 'bold' || Number(fontWeight) >= 600;
    if (os !== 'android' || !fontFamily || !isBold) return;
    note('fault', `Android draws ${type} in a font of its own: ${fontFamily} has no weight ${fontWeight}`);
  }
  const withProps = (view: View, props: Props) => ({ ...view, props: { ...view.props, ...props } });
  const bounds = (view: View) => {
    const { x, y, width, height } = frameOf(view);
    return [x, y, width, height] as const;
  };
  const elements = {
    measure(view: View, done: MeasureCallback) {
      const { x, y, width, height } = frameOf(view);
      done(0, 0, width, height, x, y);
    },
    measureInWindow: (view: View, done: MeasureCallback) => done(...bounds(view)),
    measureLayout: (view: View, _other: View, _fail: unknown, done: MeasureCallback) => done(...bounds(view)),
    getBoundingClientRect: bounds,
    setNativeProps: (view: View, props: Props) => void Object.assign(view.props, props),
  };

  const manager = {
    ...elements,
    createNode(tag: number, type: string, _root: number, props: Props | null, instance: unknown): View {
      checkFont(type, props ?? {});
      return { tag, type, instance, props: { ...props }, children: [] };
    },
    cloneNodeWithNewChildren: (view: View, children: View[] = []) => ({ ...view, children: [...children] }),
    cloneNodeWithNewProps: withProps,
    cloneNodeWithNewChildrenAndProps: (view: View, ...[first, second]: [Props] | [View[], Props]) =>
      second
        ? { ...withProps(view, second), children: [...(first as View[])] }
        : { ...withProps(view, first as Props), children: [] },
    createChildSet: (): View[] => [],
    appendChild: adopt,
    appendChildToSet: (set: View[], child: View) => void set.push(child),
    completeRoot(root: number, set: View[]) {
      roots.set(root, set);
      onCommit();
    },
    registerEventHandler(given: Handler) {
      handler = given;
    },
    dispatchCommand: onCommand,
    setIsJSResponder(view: View, is: boolean) {
      if (is) responder = view;
    },
    sendAccessibilityEvent() {},
    configureNextLayoutAnimation() {},
    findShadowNodeByTag_DEPRECATED: (tag: number) => findByTag([...roots.values()].flat(), tag),
    findNodeAtPoint: (_root: View, _x: number, _y: number, done: (found: null) => void) => done(null),
    unstable_DefaultEventPriority: 32,
    unstable_DiscreteEventPriority: 2,
    unstable_ContinuousEventPriority: 8,
    unstable_IdleEventPriority: 536870912,
    unstable_getCurrentEventPriority: () => 32,
  };

  return {
    manager: createTwin('The view manager', manager, viewManagerMethods, note),
    elements: { ...elements, linkRootNode: () => null },
    roots: () => [...roots.values()].flat(),
    emit: (view: View, type: string, payload: object = {}) =>
      handler(view.instance, type, { target: view.tag, ...payload }),
    /** Returns the view that handled the last touch. */
    responder: () => responder,
  };
}

export type ViewManager = ReturnType<typeof createViewManager>;
