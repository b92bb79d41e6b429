/*
 * Plays the native side of React Native's Fabric renderer. Nodes are made and cloned as plain
 * objects, and `completeRoot` puts a finished set of them in place of the old tree, reports layout
 * to new views and calls `onDrawn`. Events go the other way, through the handler that the renderer
 * registers. The reading functions then pick from the tree what a member can reach and the words
 * in it.
 */
import type { Engine } from './engine';

export interface View {
  /**
   * Kept through clones, so `laidOut` can know a view again when its object has been replaced.
   */
  tag: number;
  /** Of the native class: "RCTText", "AndroidTextInput". */
  name: string;
  props: Record<string, unknown>;
  /** React's own object for the view, to which events are addressed. */
  handle: unknown;
  children: View[];
}

export type Views = ReturnType<typeof installViews>;

export const FRAME = { x: 0, y: 0, width: 360, height: 780 };
/** A list draws only the rows near its view, and each is told it fills the screen: here several have room. */
const SCROLL_FRAME = { ...FRAME, height: 3000 };
const INSETS = { top: 24, bottom: 48, left: 0, right: 0 };

/**
 * The old node stays as it was, since React can still hold it while it prepares the next tree. New
 * props go over the old ones. The children get an array of their own, because `appendChild` pushes
 * into it; without a list it starts empty.
 */
const copy = (view: View, props: object, children: View[] = []): View => ({
  ...view,
  props: { ...view.props, ...props },
  children: [...children],
});

/** Keeps the tree that React Native's renderer builds. Nothing is measured: every view is told it fills the screen. */
export function installViews(engine: Engine, onDrawn: () => void) {
  let roots: View[] = [];
  let dispatch: (handle: unknown, event: string, payload: object) => void;
  // Tags of the views that have had their first layout. Telling them again at each commit could
  // make the app set state and commit without end.
  const laidOut = new Set<number>();

  // Needs the handler from `registerEventHandler`, so it can be used only after the renderer has
  // started.
  const send = (view: View, event: string, payload: object = {}) =>
    dispatch(view.handle, event, { target: view.tag, ...payload });

  function mount(view: View, parent?: View) {
    // The parent must be a text view. A root has no parent, so raw text there is reported too.
    if (view.name === 'RCTRawText' && !/^RCT(Virtual)?Text$/.test(parent?.name ?? '')) {
      engine.complain(`Text outside <Text>: "${view.props.text}"`);
    }
    if (!laidOut.has(view.tag)) {
      laidOut.add(view.tag);
      const layout = view.name === 'RCTScrollView' ? SCROLL_FRAME : FRAME;
      // Sent in a later task, because the renderer is still inside its commit here and has to
      // finish before it takes an event.
      if (view.props.onLayout) engine.later(() => send(view, 'topLayout', { layout }));
      if (view.name === 'RNCSafeAreaProvider') {
        engine.later(() => send(view, 'topInsetsChange', { frame: FRAME, insets: INSETS }));
      }
    }
    for (const child of view.children) mount(child, view);
  }

  engine.provide({
    __nativeComponentRegistry__hasComponent: () => true,
    RN$LegacyInterop_UIManager_getConstants: () => ({ ViewManagerNames: [] }),
    RN$LegacyInterop_UIManager_getConstantsForViewManager: (name: string) =>
      name.startsWith('RNS') ? {} : null,
    RN$LegacyInterop_UIManager_getDefaultEventTypes: () => ({}),
    nativeFabricUIManager: {
      createNode: (tag: number, name: string, _root: number, props: object, handle: unknown) =>
        copy({ tag, name, handle, props: {}, children: [] }, props),
      cloneNodeWithNewChildren: (view: View, children?: View[]) => copy(view, {}, children),
      cloneNodeWithNewProps: (view: View, props: object) => copy(view, props, view.children),
      // A single argument is the props, and the children are appended afterwards; with two, the
      // children come first.
      cloneNodeWithNewChildrenAndProps: (view: View, ...rest: [object] | [View[], object]) =>
        rest.length === 1 ? copy(view, rest[0]) : copy(view, rest[1], rest[0]),
      appendChild: (parent: View, child: View) => parent.children.push(child),
      createChildSet: (): View[] => [],
      appendChildToSet: (set: View[], child: View) => set.push(child),
      // The set is the whole tree and not a change to it, so an empty set clears the screen.
      // `onDrawn` comes last, when `shown` already reads the new roots.
      completeRoot(_root: number, set: View[]) {
        roots = set;
        for (const root of roots) mount(root);
        onDrawn();
      },
      registerEventHandler: (handler: typeof dispatch) => (dispatch = handler),
      findShadowNodeByTag_DEPRECATED: () => null,
      dispatchCommand() {},
      setIsJSResponder() {},
      sendAccessibilityEvent() {},
      setNativeProps() {},
      configureNextLayoutAnimation() {},
      unstable_DefaultEventPriority: 0,
      unstable_DiscreteEventPriority: 1,
      unstable_ContinuousEventPriority: 2,
      unstable_IdleEventPriority: 3,
      unstable_getCurrentEventPriority: () => 0,
    },
  });

  return {
    send,
    /** What the member can reach, outermost first: the last window if one is open, and the top of each stack. */
    shown(): View[] {
      // `shownIn` lists a parent before its children and siblings in order, so of several open
      // windows `findLast` takes the one furthest on in the tree. Its own subtree is then all that
      // counts as reachable.
      const views = roots.flatMap(shownIn);
      const window = views.findLast(isWindow);
      return window ? shownIn(window) : views;
    },
  };
}

export const isWindow = (view: View) => view.name.endsWith('ModalHostView');

/**
 * A hidden view takes its whole subtree with it. Of a screen stack only the last child is kept:
 * the screens beneath stay mounted, but the member cannot touch them.
 */
function shownIn(view: View): View[] {
  if (view.props.display === 'none' || view.props.activityState === 0) return [];
  const children = view.name === 'RNSScreenStack' ? view.children.slice(-1) : view.children;
  return [view, ...children.flatMap(shownIn)];
}

/**
 * Pieces of one text are joined without a gap and separate views with a space: "82" and " кг"
 * inside one text give "82 кг", and "Вес" beside it gives "Вес 82 кг".
 */
export function wordsOf({ name, props, children }: View): string {
  if (name === 'RCTRawText') return String(props.text);
  return children
    .map(wordsOf)
    .join(name.endsWith('Text') ? '' : ' ')
    .replace(/\s+/g, ' ');
}
