import type { Sender } from '../../api/memberRequest';
import type { JsonRecord } from '../../read';
import type { MutationHandlerOutcome } from '../decision';
import type { MutationOperation } from '../operation';

export type Handler = (operation: MutationOperation) => Promise<MutationHandlerOutcome>;

/** A client's call that takes a stored payload as it is. */
export type Send = (payload: JsonRecord, sender: Sender) => Promise<JsonRecord | null>;

/** For every call of a handler: somebody else may sign in between the drain's last check and the request. */
export const asActor = ({ actor }: MutationOperation): Sender => ({ userId: actor.user_id });

export const ack = (response: unknown): MutationHandlerOutcome => ({ outcome: 'ack', response });
