import { useEffect, useState, useSyncExternalStore } from 'react';
import { useOnFocus } from '@/ui/useOnFocus';
import { useOnForeground } from '@/ui/useOnForeground';
import { createProgress } from './createProgress';

/** For the tab, which keeps its data while the member is on another one. */
export function useProgress() {
  const [progress] = useState(createProgress);
  const state = useSyncExternalStore(progress.subscribe, progress.get);
  useEffect(() => progress.open(), [progress]);
  useOnFocus(progress.visit, progress.leave);
  useOnForeground(progress.resume);
  return { progress, state };
}
