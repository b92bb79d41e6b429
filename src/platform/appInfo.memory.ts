/*
 * Gives tests build and device facts that they can change through the two exported objects, which
 * appInfo reads at each call.
 */
import type { AppInfo, BuildFacts, DeviceFacts } from './appInfo.types';
import { phonePart } from './memoryPhone';

export const buildFacts = phonePart<BuildFacts>('buildFacts', () => ({
  version: '1.0.0',
  buildNumber: '1',
  applicationId: 'com.velmolab.app',
  runtimeVersion: '1.0.0',
  channel: 'production',
  pushProjectId: 'test-project',
  isSandbox: false,
}));

export const deviceFacts = phonePart<DeviceFacts & { androidId: string }>('deviceFacts', () => ({
  isPhysical: true,
  name: 'Test phone',
  brand: 'Example',
  modelName: 'Example 1',
  modelId: null,
  osName: 'Android',
  osVersion: '14',
  androidId: '0123456789abcdef',
}));

export const appInfo = {
  // A copy, so that facts already handed out stay as they were when a test changes the shared
  // object.
  build: () => ({ ...buildFacts }),
  device: (): DeviceFacts => ({ ...deviceFacts }),
  androidId: () => deviceFacts.androidId,
} satisfies AppInfo;
