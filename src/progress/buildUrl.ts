import { API_BASE } from '@/lib/api/apiAccess';

/** Where a body photo is loaded from; empty without one. Whoever has the address sees the picture: never log it. */
export function buildUrl(path: string): string {
  if (!path || /^https?:\/\//.test(path)) return path;
  return `${API_BASE}/${path.replace(/^\//, '')}`;
}
