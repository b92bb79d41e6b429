import { memberPart, type Member } from '../world/member';
import { refusal } from './answer';

const appliedOf = memberPart('appliedRequests', () => new Map<string, { content: string; answer: string }>());

/**
 * Applies a write once for its request id; a repeat gets the first answer again. Refusals are not remembered.
 * `content` is what must be the same for a repeat to be one.
 */
export function once(member: Member, requestId: string, content: unknown, apply: () => object): object {
  const applied = appliedOf(member);
  const first = applied.get(requestId);
  if (!first) {
    const answer = apply();
    applied.set(requestId, { content: JSON.stringify(content), answer: JSON.stringify(answer) });
    return answer;
  }
  if (first.content !== JSON.stringify(content)) throw refusal(422, 'mutation_request_id_reused');
  return { ...JSON.parse(first.answer), idempotent_replay: true };
}
