import { errorFields, log } from '@/lib/log';

/** For a failure that the next focus load makes good. */
export function carryOn(error: unknown): null {
  log.debug('The editor goes on with what it has', errorFields(error));
  return null;
}
