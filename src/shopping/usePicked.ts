import { useState, useSyncExternalStore } from 'react';

type Source = { subscribe: (listener: () => void) => () => void };

/** Gives the last value again for as long as the new ones say the same. */
function createKeeper<Value>() {
  let kept: { text: string; value: Value } | undefined;
  return (value: Value) => {
    const text = JSON.stringify(value);
    if (!kept || kept.text !== text) kept = { text, value };
    return kept.value;
  };
}

/**
 * The little plain data that a piece of the screen draws from. A tick changes the list's state several times and
 * copies its records; this way it redraws only the pieces whose data reads differently.
 */
export function usePicked<Value>(source: Source, pick: () => Value): Value {
  const [keep] = useState(() => createKeeper<Value>());
  return useSyncExternalStore(source.subscribe, () => keep(pick()));
}
