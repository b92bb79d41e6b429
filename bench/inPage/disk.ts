import { keyValueStore } from '@/platform/keyValueStore';

type Entries = [key: string, value: string][];

export async function readDisk(): Promise<Entries> {
  const keys = await keyValueStore.keys();
  const values = await keyValueStore.getMany(keys);
  return keys.map((key, place) => [key, values[place] ?? '']);
}

export async function replaceDisk(entries: Entries) {
  await keyValueStore.removeMany(await keyValueStore.keys());
  await Promise.all(entries.map(([key, value]) => keyValueStore.set(key, value)));
}
