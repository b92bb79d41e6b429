import { beginFirstReads } from '@/shell/firstReads';
import { recallToday } from '@/today/loadToday';

beginFirstReads(recallToday);
