import type { Sender } from '../../api/memberRequest';
import type { JsonRecord } from '../../read';
import type { MutationHandlerOutcome } from '../decision';
import type { MutationOperation } from '../operation';

/** Every request of a handler is made as `sender`: somebody else may sign in after the drain's last check. */
export type Handler = (operation: MutationOperation, sender: Sender) => Promise<MutationHandlerOutcome>;

/** A client's call that takes a stored payload as it is. */
export type Send = (payload: JsonRecord, sender: Sender) => Promise<JsonRecord | null>;

export const ack = (response: unknown): MutationHandlerOutcome => ({ outcome: 'ack', response });
