import { memberPart, type Member } from '../world/member';
import { worldPart, type World } from '../world/world';
import { refusal } from './answer';

interface AppliedWrite {
  userId: string;
  requestId: string;
  content: unknown;
}

/** Kept as text, so that no later change of the world can reach into it. */
interface Remembered {
  content: string;
  answer: string;
  /** What the write left behind; only for ids that recur. */
  result?: string;
}

const rememberedOf = memberPart('rememberedWrites', () => new Map<string, Remembered>());

/** Every write that was carried out, in order. Replays and refusals are not among them. */
export const appliedWrites = worldPart('appliedWrites', (): AppliedWrite[] => []);

export function timesApplied(world: World, requestId: string): number {
  return appliedWrites(world).filter((write) => write.requestId === requestId).length;
}

function remember(member: Member, requestId: string, content: unknown, answer: object, result?: string) {
  rememberedOf(member).set(requestId, {
    content: JSON.stringify(content),
    answer: JSON.stringify(answer),
    result,
  });
  appliedWrites(member.world).push({ userId: member.userId, requestId, content });
}

function asReplay(answer: { mutation_receipt?: object }): object {
  const receipt = answer.mutation_receipt && { ...answer.mutation_receipt, idempotent_replay: true };
  return { ...answer, mutation_receipt: receipt, idempotent_replay: true };
}

/**
 * Applies a write once for its request id; a repeat gets the first answer again, whatever has happened since.
 * So every check of state (revisions, fingerprints) belongs inside `apply`. Refusals are not remembered.
 * `content` is what must be the same for a repeat to be one; `replay` may adapt the first answer, or refuse.
 */
export function once<Reply extends object>(
  member: Member,
  requestId: string,
  content: unknown,
  apply: () => Reply,
  replay: (first: Reply) => object = (first) => first,
): object {
  const first = rememberedOf(member).get(requestId);
  if (first) {
    if (first.content !== JSON.stringify(content)) throw refusal(422, 'mutation_request_id_reused');
    return asReplay(replay(JSON.parse(first.answer)));
  }
  const answer = apply();
  remember(member, requestId, content, answer);
  return answer;
}

/**
 * For ids made of the change alone, which come again when the member wants the same change again, and may have
 * been cut short. It is a repeat only while `shown` gives what the first one left; anything else is a new write.
 */
export function onceWhileShown(
  member: Member,
  requestId: string,
  content: unknown,
  shown: () => unknown,
  apply: () => object,
): object {
  const first = rememberedOf(member).get(requestId);
  if (first?.content === JSON.stringify(content) && first.result === JSON.stringify(shown())) {
    return asReplay(JSON.parse(first.answer));
  }
  const answer = apply();
  remember(member, requestId, content, answer, JSON.stringify(shown()));
  return answer;
}
