import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import { refreshMembershipStatus } from '@/lib/membership/heldMembership';
import { createNewestRun, type Run } from '@/lib/newestRun';
import { getCachedProfile } from '@/lib/profile/profileStore';
import type { JsonRecord } from '@/lib/read';
import { memberTurn } from '@/lib/session/memberTurn';
import { readSupplyProgram, type SupplyProgram } from '../records/supplyProgram';
import {
  readSupplyProgramSnapshot,
  supplyProgramFocusAction,
  writeSupplyProgramSnapshot,
} from '../snapshots/supplyProgramSnapshots';
import { buildSupplyProgramRequest, fetchSupplyProgram, type SupplyProgramRequest } from './programClient';

interface SupplyProgramState {
  content: { kind: 'loading' } | { kind: 'failed'; text: string } | { kind: 'ready'; program: SupplyProgram };
  /** Known to be no member. */
  isGuest: boolean;
}

const LOADING = { kind: 'loading' } as const;
const INITIAL: SupplyProgramState = { content: LOADING, isGuest: false };

/** One programme, with what the profile allows in it. */
export function createSupplyProgram(programId: string) {
  const store = createStore(INITIAL);
  const loads = createNewestRun();
  /** The question whose answer is on the screen. */
  let shownKey = '';
  let asked: { key: string; answer: Promise<JsonRecord> } | null = null;

  function show({ identity }: SupplyProgramRequest, answer: unknown): boolean {
    const program = readSupplyProgram(answer);
    if (!program) return false;
    shownKey = identity.queryKey;
    store.patch({ content: { kind: 'ready', program } });
    return true;
  }

  /** Whoever leaves and comes back on a slow connection waits for the same answer. */
  function ask(request: SupplyProgramRequest): Promise<JsonRecord> {
    const key = request.identity.queryKey;
    if (asked?.key === key) return asked.answer;
    const answer = fetchSupplyProgram(request).finally(() => {
      if (asked?.answer === answer) asked = null;
    });
    asked = { key, answer };
    return answer;
  }

  async function checkMembership(userId: string, run: Run) {
    const { value, answered } = await refreshMembershipStatus(userId);
    // Without an answer, and with nothing kept, nobody is told that they are no member.
    if (!run.isCurrent() || !(value || answered)) return;
    store.patch({ isGuest: value?.user.membership_status.toLowerCase() !== 'member' });
  }

  async function loadProgram(run: Run) {
    const request = await buildSupplyProgramRequest(programId, await getCachedProfile());
    if (!run.isCurrent()) return;
    void checkMembership(request.userId, run);

    // Another weight or goal means another quota, so what was shown for the old ones goes.
    if (request.identity.queryKey !== shownKey) {
      shownKey = '';
      store.patch({ content: LOADING });
      const kept = await readSupplyProgramSnapshot(request.identity);
      if (!run.isCurrent()) return;
      if (show(request, kept?.payload) && supplyProgramFocusAction(kept) === 'render_cached') return;
    }
    const answer = await ask(request);
    if (!run.isCurrent()) return;
    show(request, answer);
    void writeSupplyProgramSnapshot(request.identity, answer);
  }

  /** Never fails. A programme on the screen outlives a load that does. */
  async function load() {
    const fail = (text: string) => store.patch({ content: { kind: 'failed', text } });
    if (!programId) return fail('Не передан id модуля');
    const run = loads.begin();
    if (store.get().content.kind === 'failed') store.patch({ content: LOADING });
    try {
      await loadProgram(run);
    } catch (error) {
      const isShown = store.get().content.kind === 'ready';
      if (run.isCurrent() && !isShown) fail(refusalText(error, 'Не удалось загрузить модуль'));
    }
  }

  function onMemberTurn() {
    shownKey = '';
    asked = null;
    store.set(INITIAL);
    void load();
  }

  function subscribe(listener: () => void): () => void {
    const stops = [store.subscribe(listener), memberTurn.subscribe(onMemberTurn)];
    return () => stops.forEach((stop) => stop());
  }

  return {
    get: store.get,
    subscribe,
    reload: load,
    /** Whenever the screen comes into view. */
    open: load,
    /** When it leaves: whatever is still on its way no longer counts. */
    close: loads.cancel,
  };
}
