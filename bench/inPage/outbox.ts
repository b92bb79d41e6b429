import { API_BASE, apiFetch } from '@/lib/api/apiAccess';
import { registerDefaultMutationOutboxHandlers } from '@/lib/mutationOutbox/handlers/defaultHandlers';
import { personalPurchase } from '@/lib/mutationOutbox/mutations.fixture';
import {
  drainMutationOutbox,
  enqueueMutation,
  getMutationOutboxOperations,
} from '@/lib/mutationOutbox/runtime';
import { cancelPlannedDrains } from '@/lib/mutationOutbox/drain/drainScheduler';
import { getAuthHeaders } from '@/lib/session/authSessionService';

const marks = () => Array.from({ length: 50 }, (_, place) => personalPurchase(`item_${place}`));

async function time(action: () => Promise<unknown>) {
  const start = performance.now();
  await action();
  return performance.now() - start;
}

async function send({ payload }: { payload: object }) {
  const response = await apiFetch(`${API_BASE}/nutrition/shopping-list/week/item`, {
    method: 'PUT',
    headers: { 'Content-Type': 'application/json', ...(await getAuthHeaders()) },
    body: JSON.stringify({ food_id: null, planned_grams: null, ...payload }),
  });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return response.json();
}

/** Queues without letting a drain start, so that sending is timed apart. */
async function queue(mark: ReturnType<typeof personalPurchase>) {
  await enqueueMutation(mark);
  cancelPlannedDrains(mark.actor.user_id);
}

export async function queueAndSend() {
  for (const mark of marks()) await queue(mark);
  const changes: number[] = [];
  for (const mark of marks().slice(0, 9))
    changes.push(await time(() => queue(mark).then(() => getMutationOutboxOperations())));

  const sendBare = async () => {
    for (const mark of marks()) await send(mark);
  };
  await send(personalPurchase('the connection'));
  const bare = await time(sendBare);

  registerDefaultMutationOutboxHandlers();
  const drain = await time(async () => {
    if ((await drainMutationOutbox()).acknowledged !== 50) throw new Error('Not all 50 were sent');
  });
  return { queue: changes.sort((a, b) => a - b)[4] ?? NaN, drain, bare };
}
