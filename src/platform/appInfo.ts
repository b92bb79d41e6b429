/*
 * Collects facts about the build and the device from Expo's modules. Where several sources may
 * know a text, they are tried in order and the first usable one wins.
 */
import * as Application from 'expo-application';
import Constants, { ExecutionEnvironment } from 'expo-constants';
import * as Device from 'expo-device';
import * as Updates from 'expo-updates';
import type { AppInfo } from './appInfo.types';

/**
 * Numbers count because Android's version code is one: (null, 42) gives "42". Blank texts and
 * objects, such as a runtime version given as a policy, are passed over, and an empty text means
 * that no source knew.
 */
function firstKnown(...values: unknown[]) {
  const texts = values.filter((value) => typeof value === 'string' || typeof value === 'number');
  return texts.map((value) => String(value).trim()).find(Boolean) ?? '';
}

export const appInfo = {
  build() {
    const config = Constants.expoConfig;
    return {
      version: firstKnown(config?.version, Application.nativeApplicationVersion),
      buildNumber: firstKnown(Application.nativeBuildVersion, config?.android?.versionCode),
      applicationId: firstKnown(Application.applicationId, config?.android?.package),
      runtimeVersion: firstKnown(Updates.runtimeVersion, config?.runtimeVersion),
      channel: firstKnown(Updates.channel, config?.extra?.channel, config?.extra?.eas?.channel),
      pushProjectId: firstKnown(config?.extra?.eas?.projectId, Constants.easConfig?.projectId),
      isSandbox: Constants.executionEnvironment === ExecutionEnvironment.StoreClient,
    };
  },
  device: () => ({
    isPhysical: Device.isDevice,
    name: Device.deviceName,
    brand: Device.brand,
    modelName: Device.modelName,
    modelId: firstKnown(Device.modelId) || null,
    osName: Device.osName,
    osVersion: Device.osVersion,
  }),
  androidId: () => Application.getAndroidId(),
} satisfies AppInfo;
