import { useIsFocused } from 'expo-router';
import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { createInquiryFeed } from './createInquiryFeed';

/** The owner's inquiries, asked for anew while the screen is in view. */
export function useInquiryFeed(owner: string, offset = 0, enabled = true) {
  const feed = useMemo(() => createInquiryFeed(owner, offset), [owner, offset]);
  const isOpen = useIsFocused() && enabled;
  useEffect(() => (isOpen ? feed.open() : undefined), [feed, isOpen]);
  return { ...useSyncExternalStore(feed.subscribe, feed.get), refresh: feed.refresh };
}
