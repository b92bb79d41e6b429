import { hasDecided } from './api/hasDecided';

/**
 * For a write that the member repeats by hand. After no answer the same content goes out under the same id, so the
 * service can tell a repeat; an answer or other content gets a new id.
 */
export function createRequestIdKeeper(makeId: () => string) {
  let unanswered: { content: string; id: string } | null = null;

  return async function send<Result>(fields: unknown, write: (requestId: string) => Promise<Result>) {
    const content = JSON.stringify(fields);
    if (unanswered?.content !== content) unanswered = { content, id: makeId() };
    try {
      const result = await write(unanswered.id);
      unanswered = null;
      return result;
    } catch (error) {
      if (hasDecided(error)) unanswered = null;
      throw error;
    }
  };
}
