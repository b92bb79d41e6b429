/*
 * Gives a component its own template pages and renders it again when they change; loading is left
 * to the caller.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { coachingWorkouts } from '@/coaching/transport/coachingClients';
import { createTemplatePages } from './createTemplatePages';

export function useTemplatePages(rules: Parameters<typeof createTemplatePages>[1]) {
  // Made once, so later changes to `rules` have no effect.
  const [pages] = useState(() => createTemplatePages(coachingWorkouts, rules));
  // `leave` is the cleanup: an answer after unmounting is dropped.
  useEffect(() => pages.leave, [pages]);
  return { ...useSyncExternalStore(pages.subscribe, pages.get), load: pages.load };
}
