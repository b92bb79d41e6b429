/*
 * Starts recalling today and the opening together, as soon as it is imported.
 */
import { recallOpening } from '@/coaching/mode/opening';
import { beginFirstReads } from '@/shell/firstReads';
import { recallToday } from '@/today/loadToday';

beginFirstReads(() => Promise.all([recallToday(), recallOpening()]));
