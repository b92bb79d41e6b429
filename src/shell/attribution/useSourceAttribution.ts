/*
 * Starts source attribution when the calling component mounts, and gives React whatever the start
 * returns as the effect's cleanup.
 */
import { useEffect } from 'react';
import { startSourceAttribution } from './sourceAttribution';

export function useSourceAttribution() {
  useEffect(() => startSourceAttribution(), []);
}
