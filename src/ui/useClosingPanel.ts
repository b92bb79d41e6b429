import { useState } from 'react';
import { useLatest } from './useLatest';

/** Given what a side panel is to show, or null: `shown` holds the last one until the panel reports `onClosed`. */
export function useClosingPanel<Id>(id: Id | null) {
  const [kept, setKept] = useState({ id });
  if (id !== null && !Object.is(id, kept.id)) setKept({ id });
  const onClosed = useLatest(() => {
    if (id === null) setKept({ id });
  });
  return { shown: id ?? kept.id, onClosed };
}
