/*
 * Provides the globals and native modules that React Native looks for: the constants of a phone, a
 * screen of fixed size, and modules that merely accept calls. Errors flow back out, as log lines
 * and reported exceptions end in the engine's list. Idle callbacks and the ends of animations run
 * on the engine's timers, so they stop with the app.
 */
import type { Engine } from './engine';
import { idleModules, nativeModule } from './nativeModule';
import { FRAME } from './views';

/**
 * Levels as React Native's console passes them to the logging hook, the higher the more severe.
 */
const LOG_LEVEL = { warning: 2, error: 3 };
/**
 * The engine counts only work without a delay as waiting, so a running animation does not make it
 * busy.
 */
const ANIMATION_MS = 50;

/**
 * Replaces the empty record that `nativeModule` gives for constants; other functions of the module
 * can still be called.
 */
const withConstants = (constants: object) => nativeModule({ getConstants: () => constants });
/**
 * Calls back at once, inside the app's own call, and not in a later task.
 */
const answersNo = (answer: (value: boolean) => void) => answer(false);

/** The native modules of React Native itself, and of the libraries that are built on its ways. */
export function installReactModules(engine: Engine, link: string | null) {
  const size = { width: FRAME.width, height: FRAME.height, scale: 3, fontScale: 1 };

  engine.provide({
    RN$Bridgeless: true,
    RN$registerCallableModule() {},
    nativeLoggingHook(text: string, level: number) {
      // A wrong call that the app's own `catch` has swallowed leaves no other trace than its warning.
      const isSwallowed = level === LOG_LEVEL.warning && /TypeError|ReferenceError/.test(text);
      // A level 2 text with "TypeError" in it is recorded and an ordinary level 2 warning is
      // dropped, while level 3 is recorded whatever it says.
      if (level >= LOG_LEVEL.error || isSwallowed) engine.complain(text);
    },
    nativeModuleProxy: {
      PlatformConstants: withConstants({
        Version: 36,
        reactNativeVersion: { major: 0, minor: 86, patch: 0 },
      }),
      DeviceInfo: withConstants({ Dimensions: { window: size, screen: size }, isEdgeToEdge: true }),
      SourceCode: withConstants({ scriptURL: 'assets://index.android.bundle' }),
      AppState: withConstants({ initialAppState: 'active' }),
      I18nManager: withConstants({ isRTL: false }),
      StatusBarManager: withConstants({ HEIGHT: 24, DEFAULT_BACKGROUND_COLOR: 0 }),
      Appearance: nativeModule({ getColorScheme: () => 'dark' }),
      AccessibilityInfo: nativeModule({
        isReduceMotionEnabled: answersNo,
        isTouchExplorationEnabled: answersNo,
      }),
      IntentAndroid: nativeModule({ getInitialURL: async () => link, openURL: async () => true }),
      ExceptionsManager: nativeModule({
        reportException: ({ message }: { message: string }) => engine.complain(message),
      }),
      NativeMicrotasksCxx: { queueMicrotask: engine.microtask },
      NativeIdleCallbacksCxx: {
        // The work is always told that 50 ms remain, so a loop that watches the time left does not
        // give way. The id that `later` returns goes back to the app, as `cancelIdleCallback`
        // needs it.
        requestIdleCallback: (work: (deadline: object) => void) =>
          engine.later(() => work({ timeRemaining: () => 50 })),
        cancelIdleCallback: engine.cancel,
      },
      NativeAnimatedModule: nativeModule({
        // Without it, React Native starts each animation by a call of its own.
        queueAndExecuteBatchedOperations: undefined,
        // Draws no steps in between: after 50 ms the animation is reported finished at its target
        // value.
        startAnimatingNode: (
          _id: number,
          _node: number,
          to: { toValue: number },
          done: (end: object) => void,
        ) => engine.later(() => done({ finished: true, value: to.toValue }), ANIMATION_MS),
      }),
      NativeDOMCxx: nativeModule({
        // The same box, 360 by 48, for whichever element is asked about, so positions on the
        // screen cannot be told apart by it.
        getBoundingClientRect: () => [0, 0, FRAME.width, 48],
        isConnected: () => true,
        linkRootNode: () => ({}),
        getParentNode: () => null,
        getChildNodes: () => [],
      }),
      ...idleModules(
        'BlobModule',
        'DeviceEventManager',
        'FileReaderModule',
        'ImageLoader',
        'KeyboardObserver',
        'NativeReactNativeFeatureFlagsCxx',
        'Networking',
        'RNCSafeAreaContext',
        'RNCWebViewModule',
        'RNSModule',
        'RNSVGRenderableModule',
        'RNSVGSvgViewModule',
        'SoundManager',
        'WebSocketModule',
      ),
    },
  });
}
