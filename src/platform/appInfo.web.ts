/*
 * Answers in a browser, where only the version is read from the Expo config; the other facts are
 * fixed as empty, null or false.
 */
import Constants from 'expo-constants';
import type { AppInfo } from './appInfo.types';

export const appInfo = {
  build: () => ({
    version: Constants.expoConfig?.version ?? '',
    buildNumber: '',
    applicationId: '',
    runtimeVersion: '',
    channel: '',
    pushProjectId: '',
    isSandbox: false,
  }),
  device: () => ({
    isPhysical: false,
    name: null,
    brand: null,
    modelName: null,
    modelId: null,
    osName: null,
    osVersion: null,
  }),
  androidId: () => '',
} satisfies AppInfo;
