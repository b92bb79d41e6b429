type Listener = (...args: unknown[]) => void;

export class EventEmitter {
  #listeners: { name: string; listener: Listener }[] = [];

  addListener(name: string, listener: Listener) {
    this.#listeners.push({ name, listener });
    return { remove: () => this.removeListener(name, listener) };
  }

  removeListener(name: string, listener: Listener) {
    this.#listeners = this.#listeners.filter((entry) => entry.name !== name || entry.listener !== listener);
  }

  removeAllListeners(name: string) {
    this.#listeners = this.#listeners.filter((entry) => entry.name !== name);
  }

  emit(name: string, ...args: unknown[]) {
    for (const entry of [...this.#listeners]) if (entry.name === name) entry.listener(...args);
  }
}

/** A native module with these members. Any other function of it can be called, and does nothing. */
export function nativeModule(members: object = {}): object {
  return new Proxy(members, {
    get(_, name) {
      if (name in members || typeof name !== 'string' || name === 'then') return Reflect.get(members, name);
      if (name === 'getConstants') return () => ({});
      if (name === 'addListener') return () => ({ remove() {} });
      return name.endsWith('Async') ? async () => null : () => {};
    },
  });
}

/** Modules that only have to be there. A module that is not named anywhere is missing, as it would be on a phone. */
export const idleModules = (...names: string[]) =>
  Object.fromEntries(names.map((name) => [name, nativeModule()]));
