import { useSyncExternalStore } from 'react';
import { memberTurn } from '@/lib/session/memberTurn';

/** Changes whenever somebody else takes the phone. As a `key` it has the next member find nothing of the last one. */
export const useMemberTurn = () => useSyncExternalStore(memberTurn.subscribe, memberTurn.get);
