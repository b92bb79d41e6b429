/**
 * What the in-memory facilities share in tests. A restart of the app loads every module afresh, so whatever
 * belongs to the phone rather than to the app's process is kept outside the module registry.
 */
interface MemoryPhone {
  run: number;
  parts: Map<string, { state: object; create: () => object }>;
}

const host = globalThis as { velmolabMemoryPhone?: MemoryPhone };
const phone: MemoryPhone = (host.velmolabMemoryPhone ??= { run: 0, parts: new Map() });
const ownRun = phone.run;

/** State that outlives restarts of the app: the same object for every run, emptied by `resetPhone`. */
export function phonePart<State extends object>(name: string, create: () => State): State {
  const part = phone.parts.get(name) ?? { state: create(), create };
  phone.parts.set(name, part);
  return part.state as State;
}

export function resetPhone() {
  for (const { state, create } of phone.parts.values()) Object.assign(state, create());
}

/** Kills the app's process: its code may still be waiting for the phone, but will wait for ever. */
export function endRun() {
  phone.run += 1;
}

/** Resolves only while the run that loaded this module is alive. */
export function whileRunning(): Promise<void> {
  return phone.run === ownRun ? Promise.resolve() : new Promise(() => {});
}
