/** What the running build says about itself. A text is empty when it is unknown. */
export interface BuildFacts {
  version: string;
  buildNumber: string;
  applicationId: string;
  runtimeVersion: string;
  channel: string;
  pushProjectId: string;
  /** Running inside Expo Go, the shared development client, which has neither push nor updates. */
  isSandbox: boolean;
}

export interface DeviceFacts {
  /** False in an emulator and in a browser. */
  isPhysical: boolean;
  name: string | null;
  brand: string | null;
  modelName: string | null;
  modelId: string | null;
  osName: string | null;
  osVersion: string | null;
}

export interface AppInfo {
  build(): BuildFacts;
  device(): DeviceFacts;
  /** Empty where there is none. */
  androidId(): string;
}
