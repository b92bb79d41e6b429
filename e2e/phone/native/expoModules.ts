/*
 * Gives the app an `expo` global whose native modules are played by Node: maps and a set for
 * storage, Node's crypto for hashes, a fixed place and photo. What must outlive one run of the app
 * comes in as `Kept`, while the link or notification in `Opening` belongs to a single start. Calls
 * on the vault and the reminders answer through the engine's `soon`, so they count as work in
 * progress and stay silent once the app is killed.
 */
import { createHash, randomUUID } from 'node:crypto';
import { setTimeout as pause } from 'node:timers/promises';
import appConfig from '../../../app.json';
import type { Engine } from './engine';
import { fetchModule } from './fetchModule';
import { EventEmitter, idleModules, nativeModule } from './nativeModule';
import { sqliteModule } from './sqliteModule';

/** What the phone keeps while the app is not running. */
export interface Kept {
  /**
   * The rows of the SQLite key-value store.
   */
  disk: Map<string, string>;
  /**
   * The entries of the secure store, apart from `disk`, so the same key can exist in both.
   */
  vault: Map<string, string>;
  /** The ids of the notices that it will show. */
  reminders: Set<string>;
}

/**
 * Spent in each of the two app states, so the photo comes about 200 ms after the picker is called.
 */
const GALLERY_MS = 100;

const grants = async () => ({ status: 'granted', granted: true, canAskAgain: true });

/** What the phone was tapped on to start the app, beside its icon. */
export interface Opening {
  /**
   * Handed to the app by `getLinkingURL`; null when no link started it.
   */
  link: string | null;
  /** The data of a notification. */
  push: object | null;
}

/**
 * Wraps the data in the response shape of expo-notifications. The default action stands for a tap
 * on the notification itself, not on one of its buttons.
 */
const tapOn = (data: object) => ({
  actionIdentifier: 'expo.modules.notifications.actions.DEFAULT',
  notification: { date: 0, request: { identifier: 'push', trigger: null, content: { data } } },
});

/** The member grants every permission, always picks the same photo and stands in the middle of Moscow. */
export function installExpoModules(
  engine: Engine,
  { disk, vault, reminders }: Kept,
  { link, push }: Opening,
) {
  const { soon } = engine;
  const { version, android } = appConfig.expo;

  const modules = {
    ExpoFetchModule: fetchModule(engine),
    ExpoSQLite: sqliteModule(engine, disk),
    ExpoSecureStore: nativeModule({
      // A map gives undefined for a key it lacks, so that is turned into null, the native way to
      // say that nothing is stored.
      getValueWithKeyAsync: (key: string) => soon(() => vault.get(key) ?? null),
      // The value comes before the key in this native call, the reverse of `Map.set`.
      setValueWithKeyAsync: (value: string, key: string) => soon(() => void vault.set(key, value)),
      deleteValueWithKeyAsync: (key: string) => soon(() => void vault.delete(key)),
    }),
    ExpoCrypto: nativeModule({
      randomUUID: () => randomUUID(),
      // The digest is hex whatever encoding the app asks for. An algorithm that Node does not know
      // throws inside the engine's task: the error is recorded and the promise stays pending.
      digestStringAsync: (algorithm: string, text: string) =>
        soon(() => createHash(algorithm).update(text).digest('hex')),
    }),
    ExpoCryptoAES: { EncryptionKey: class {}, SealedData: class {} },
    ExponentConstants: { manifest: JSON.stringify(appConfig.expo), executionEnvironment: 'bare' },
    ExpoApplication: {
      applicationId: android.package,
      nativeApplicationVersion: version,
      nativeBuildVersion: '1',
      androidId: 'a1b2c3d4e5f60718',
    },
    ExpoDevice: { isDevice: true, brand: 'brand', modelName: 'model', osName: 'Android', osVersion: '16' },
    ExpoUpdates: Object.assign(new EventEmitter(), { isEnabled: false, initialContext: {} }),
    ExpoLinking: nativeModule({ getLinkingURL: () => link }),
    ExpoFontLoader: nativeModule({ getLoadedFonts: () => [] }),
    ExpoClipboard: nativeModule({ setStringAsync: async () => true }),
    ExponentImagePicker: nativeModule({
      requestMediaLibraryPermissionsAsync: grants,
      // An app of its own, so ours is in the background meanwhile.
      async launchImageLibraryAsync({ base64 }: { base64?: boolean }) {
        // The app hears of its return to the foreground, and has 100 ms to react, before the photo
        // arrives. These pauses are Node's own timers, so the engine's `isBusy` does not count
        // them.
        for (const state of ['background', 'active']) {
          engine.emit('appStateDidChange', { app_state: state });
          await pause(GALLERY_MS);
        }
        // The encoded text is there only if the caller asked for `base64`. Otherwise the app has
        // just the `file:` address, which `fetchModule` can answer.
        return {
          canceled: false,
          assets: [{ uri: 'file:///photo.jpg', base64: base64 ? '/9j/4A==' : null }],
        };
      },
    }),
    ExpoLocation: nativeModule({
      requestForegroundPermissionsAsync: grants,
      getCurrentPositionAsync: async () => ({ coords: { latitude: 55.75, longitude: 37.62 } }),
    }),
    ExpoNotificationPermissionsModule: nativeModule({ getPermissionsAsync: grants }),
    ExpoNotificationScheduler: nativeModule({
      // The comma expression adds the id and then returns it. In a set, scheduling twice under one
      // id leaves one reminder.
      scheduleNotificationAsync: (id: string) => soon(() => (reminders.add(id), id)),
      cancelScheduledNotificationAsync: (id: string) => soon(() => void reminders.delete(id)),
    }),
    ExpoNotificationsEmitter: nativeModule({ getLastNotificationResponse: () => push && tapOn(push) }),
    ...idleModules(
      'ExpoAsset',
      'ExpoBackgroundNotificationTasksModule',
      'ExpoBadgeModule',
      'ExpoImage',
      'ExpoNetwork',
      'ExpoNotificationCategoriesModule',
      'ExpoNotificationChannelGroupManager',
      'ExpoNotificationChannelManager',
      'ExpoNotificationPresenter',
      'ExpoNotificationsHandlerModule',
      'ExpoPushTokenManager',
      'ExpoSplashScreen',
      'ExpoSystemUI',
      'ExpoUI',
      'ExpoWebBrowser',
      'NotificationsServerRegistrationModule',
    ),
  };

  engine.provide({
    expo: {
      modules,
      EventEmitter,
      NativeModule: EventEmitter,
      SharedObject: EventEmitter,
      SharedRef: EventEmitter,
      // Called without arguments, because Node's function would take a first argument for its
      // options.
      uuidv4: () => randomUUID(),
      getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }),
    },
  });
}
