import { storageKey } from '../../storageKey';

export const OUTBOX_KEY_PREFIX = 'dorvak:mutation-outbox:v1:';

/** An outbox that holds nothing has no entry under its key. */
export const outboxKey = (userId: string) => storageKey(OUTBOX_KEY_PREFIX, userId);
