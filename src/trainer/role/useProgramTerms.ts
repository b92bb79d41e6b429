import { useEffect, useMemo, useSyncExternalStore } from 'react';
import {
  type ProgramTermsAcceptance,
  type ProgramTermsState,
  validateProgramTerms,
} from '@/coaching/clients/programTerms';
import { programTermsRequest } from '@/coaching/transport/ownCoaching';
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { createNewestRun, type Run } from '@/lib/newestRun';
import { readRecord } from '@/lib/read';
import { crypto } from '@/platform/crypto';
import { useLatest } from '@/ui/useLatest';

/** With these the service refuses for good: what was read is no longer what can be accepted. */
const FINAL_STATUSES: unknown[] = [400, 401, 403, 404, 409, 412, 422];

const UNTOUCHED = { hasAccepted: false, hasTakenInstruction: false, pending: null };

interface ProgramTermsView {
  /** Those of the last opening stay until newer ones have come. */
  terms: ProgramTermsState | null;
  error: string;
  isLoading: boolean;
  isSending: boolean;
  hasAccepted: boolean;
  hasTakenInstruction: boolean;
  /** Had no answer yet, and goes out again as it is. */
  pending: ProgramTermsAcceptance | null;
}

interface Asker {
  /** Whether the member's role already says that they have accepted. */
  isKnown: () => boolean;
  onAccepted: () => void;
}

function createProgramTerms(owner: string, { isKnown, onAccepted }: Asker) {
  const store = createStore<ProgramTermsView>({
    terms: null,
    error: '',
    isLoading: false,
    isSending: false,
    ...UNTOUCHED,
  });
  const visits = createNewestRun();
  let visit: Run | undefined;

  async function load(run: Run) {
    store.patch({ error: '', isLoading: true });
    try {
      const terms = validateProgramTerms(owner, await programTermsRequest(owner));
      if (!run.isCurrent()) return;
      store.patch({ terms, isLoading: false, ...UNTOUCHED });
      // The answer to an acceptance came after its panel was closed, or never.
      if (terms.accepted && !isKnown()) onAccepted();
    } catch (error) {
      if (!run.isCurrent()) return;
      store.patch({ isLoading: false, error: failureText(error, 'Не удалось загрузить условия.') });
    }
  }

  /** For as long as the panel is open. Closing it gives up the answers, not what was sent. */
  function open(): () => void {
    visit = visits.begin();
    void load(visit);
    return visits.cancel;
  }

  async function confirm(): Promise<void> {
    const { terms, isLoading, isSending, hasAccepted, hasTakenInstruction, pending } = store.get();
    if (isLoading || isSending || !terms?.can_accept) return;
    if (!pending && !(hasAccepted && hasTakenInstruction)) return;

    const isCurrent = visit?.isCurrent ?? (() => false);
    const acceptance = pending ?? acceptanceOf(terms);
    store.patch({ isSending: true, error: '', pending: acceptance });
    try {
      const reply = validateProgramTerms(owner, await programTermsRequest(owner, acceptance));
      if (!isCurrent()) return;
      if (!reply.accepted) throw new Error('Принятие не подтверждено. Обновите условия.');
      store.patch({ terms: reply, pending: null });
      onAccepted();
    } catch (error) {
      if (!isCurrent()) return;
      if (FINAL_STATUSES.includes(readRecord(error).status)) store.patch({ terms: null, ...UNTOUCHED });
      store.patch({ error: failureText(error, 'Не удалось подтвердить результат.') });
    } finally {
      store.patch({ isSending: false });
    }
  }

  return { get: store.get, subscribe: store.subscribe, patch: store.patch, open, confirm };
}

const acceptanceOf = ({ document }: ProgramTermsState): ProgramTermsAcceptance => ({
  request_id: crypto.randomUuid(),
  document_version: document.version,
  document_sha256: document.sha256,
  accepted: true,
  instruction_accepted: true,
});

/** The trainer programme's terms, read anew at every opening of their panel, and the member's acceptance. */
export function useProgramTerms(owner: string, isOpen: boolean, asker: Asker) {
  const isKnown = useLatest(asker.isKnown);
  const onAccepted = useLatest(asker.onAccepted);
  const program = useMemo(
    () => createProgramTerms(owner, { isKnown, onAccepted }),
    [owner, isKnown, onAccepted],
  );
  useEffect(() => (isOpen ? program.open() : undefined), [isOpen, program]);
  const view = useSyncExternalStore(program.subscribe, program.get);
  return { ...view, confirm: program.confirm, change: program.patch };
}
