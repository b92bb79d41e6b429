/**
 * An id as one segment of a path. Throws for "", "." and "..": they survive percent-encoding and would
 * point the request at the collection or its parent.
 */
export function pathSegment(id: string): string {
  const segment = id.trim();
  if (/^\.{0,2}$/.test(segment)) {
    throw Object.assign(new Error('invalid_path_segment'), { code: 'invalid_path_segment' });
  }
  return encodeURIComponent(segment);
}
