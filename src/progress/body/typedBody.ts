import { DAY_MS } from '@/lib/clock';
import { readRecord } from '@/lib/read';
import { createTypedForm } from '@/lib/typedForm';
import { type Girth, GIRTH_KEYS } from './bodyInputState';

/** Android may close the app while the member is in the gallery. A form that is left is dropped, though. */
export const typedBody = createTypedForm<{ typed: Partial<Record<Girth, string>> }>('typedBody', {
  version: 1,
  maxChars: 1000,
  // The tape says something else by then.
  maxAgeMs: 7 * DAY_MS,
  decode(stored) {
    const typed = readRecord(stored.typed);
    const texts = GIRTH_KEYS.filter((key) => typeof typed[key] === 'string');
    return { typed: Object.fromEntries(texts.map((key) => [key, typed[key]])) };
  },
});
