import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { watchMember } from '@/lib/session/memberTurn';
import {
  type CheckinPage,
  type CheckinReport,
  listStrengthCheckins,
  postStrengthCheckin,
  type StrengthCheckin,
} from '@/lib/strength/checkinsClient';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';
import { alerts } from '@/platform/alerts';
import {
  buildInitialCheckin,
  checkinObjection,
  checkinReport,
  type CheckinTarget,
  draftOfSaved,
  makeStrengthCheckinKey,
  type SetResult,
  type StrengthCheckinDraft,
} from './checkinDraft';
import { keptJournal } from './keptJournal';
import { dropTypedCheckin, keepTypedCheckin, readTypedCheckins } from './typedCheckin';
import { dropUnsentCheckin, keepUnsentCheckin, readUnsentCheckins } from './unsentCheckins';

export interface History {
  /** Newest first. */
  entries: StrengthCheckin[];
  nextBefore: string | null;
  busy: boolean;
  error: string;
}

/** A form that passed the checks, and what the service gets of it. */
interface Filled {
  key: string;
  draft: StrengthCheckinDraft;
  report: CheckinReport;
}

interface Forms {
  drafts: Record<string, StrengthCheckinDraft>;
  /** Keys of the drafts that are on their way. */
  saving: string[];
  /** By day: the results whose save has failed. */
  unsent: Record<string, Filled & { isOnPhone: boolean }>;
}

export type Checkins = ReturnType<typeof createCheckins>;

export const keyOf = ({ exerciseId, day }: CheckinTarget) => makeStrengthCheckinKey(exerciseId, day);

const keyOfSaved = (checkin: StrengthCheckin, exerciseId = '') =>
  makeStrengthCheckinKey(checkin.exercise_id || exerciseId, {
    ymd: checkin.day_ymd,
    weekIndex: checkin.week_index,
    dayIndex: checkin.day_index,
  });

/** The saved results and the days' forms. Two stores, so that typing doesn't redraw the journal. */
export function createCheckins(onSaved: (goal: StrengthGoal | null) => void) {
  const history = createStore<History>({ entries: [], nextBefore: null, busy: false, error: '' });
  const forms = createStore<Forms>({ drafts: {}, saving: [], unsent: {} });
  const loads = createNewestRun();

  const draftOf = (target: CheckinTarget) =>
    forms.get().drafts[keyOf(target)] ?? buildInitialCheckin(target.day.strength);

  const filledFor = (target: CheckinTarget, draft: StrengthCheckinDraft): Filled => ({
    key: keyOf(target),
    draft,
    report: checkinReport(draft, target),
  });

  function putDraft(key: string, draft: StrengthCheckinDraft) {
    forms.patch({ drafts: { ...forms.get().drafts, [key]: draft } });
  }

  function markUnsent(filled: Filled, isOnPhone: boolean) {
    forms.patch({ unsent: { ...forms.get().unsent, [filled.report.day_ymd]: { ...filled, isOnPhone } } });
  }

  async function keepUnsent(filled: Filled) {
    markUnsent(filled, true);
    if (await keepUnsentCheckin(filled.report)) return;
    if (forms.get().unsent[filled.report.day_ymd]?.draft === filled.draft) markUnsent(filled, false);
  }

  /** What the phone holds: the newest saved results, over them the unsent ones, and the half-filled forms. */
  async function recall(userId: string) {
    const [journal, reports, typed] = await Promise.all([
      keptJournal.read(userId),
      readUnsentCheckins(userId),
      readTypedCheckins(userId),
    ]);
    if (journal) showPage(journal);
    for (const report of reports) {
      const filled = { key: keyOfSaved(report), draft: { ...draftOfSaved(report), saved: false }, report };
      putDraft(filled.key, filled.draft);
      markUnsent(filled, true);
    }
    for (const { key, draft } of typed) putDraft(key, draft);
  }

  function patchCheckin(target: CheckinTarget, changes: Partial<StrengthCheckinDraft>) {
    const draft = { ...draftOf(target), ...changes, saved: false };
    const { day, today, userId } = target;
    const key = keyOf(target);
    putDraft(key, draft);
    // What waits may be sent without a look at the form, so a half-typed one doesn't replace it.
    if (day.ymd in forms.get().unsent && !checkinObjection(draft, target)) {
      void keepUnsent(filledFor(target, draft));
      dropTypedCheckin(userId, day.ymd, key);
    } else if (day.ymd <= today) {
      // The plan of a day to come may still change, and its form with it.
      keepTypedCheckin(userId, day.ymd, { key, draft });
    }
  }

  function patchSetResult(target: CheckinTarget, position: number, changes: Partial<SetResult>) {
    const sets = draftOf(target).set_results.map((set, at) =>
      at === position ? { ...set, ...changes } : set,
    );
    patchCheckin(target, { set_results: sets });
  }

  /** The first page replaces the journal; an older one is added to it. No page replaces an unsaved form. */
  function showPage({ items, nextBefore }: CheckinPage, exerciseId = '', isOlder = false) {
    const kept = isOlder ? history.get().entries : [];
    const added = items.filter((item) => !kept.some((entry) => entry.day_ymd === item.day_ymd));
    const held = Object.entries(forms.get().drafts);
    const loaded = items.map((item) => [keyOfSaved(item, exerciseId), draftOfSaved(item)] as const);
    const unsaved = held.filter(([, draft]) => !draft.saved);
    forms.patch({ drafts: Object.fromEntries([...(isOlder ? held : []), ...loaded, ...unsaved]) });
    history.set({ entries: [...kept, ...added], nextBefore, busy: false, error: '' });
  }

  async function loadSavedStrengthCheckins(userId: string, exerciseId: string, before?: string) {
    const run = loads.begin();
    history.patch({ busy: true });
    const page = await listStrengthCheckins(userId, before, run.signal).catch(() => null);
    if (!run.isCurrent()) return;
    if (!page)
      return history.patch({ busy: false, error: 'Не удалось загрузить историю. Повторите попытку.' });

    showPage(page, exerciseId, !!before);
    if (!before) void keptJournal.write(userId, page);
  }

  function takeSaved({ key, draft, report: { day_ymd, user_id } }: Filled, checkin: StrengthCheckin | null) {
    const { drafts, unsent } = forms.get();
    const { [day_ymd]: waiting, ...others } = unsent;
    // What was typed meanwhile has not been saved.
    if (drafts[key] === draft) putDraft(key, { ...draft, saved: true });
    if (waiting?.draft === draft) forms.patch({ unsent: others });
    if (!checkin) return;
    const addTo = (entries: StrengthCheckin[] = []) => [
      { ...checkin, day_ymd },
      ...entries.filter((entry) => entry.day_ymd !== day_ymd),
    ];
    history.patch({ entries: addTo(history.get().entries) });
    void keptJournal.update(user_id, (page) => ({
      items: addTo(page?.items),
      nextBefore: page?.nextBefore ?? null,
    }));
  }

  async function send(filled: Filled) {
    const { key, report } = filled;
    if (forms.get().saving.includes(key)) return;
    const isSameMember = watchMember();
    forms.patch({ saving: [...forms.get().saving, key] });
    // Stored first: the app may be killed while the request hangs.
    const isOnPhone = await keepUnsentCheckin(report);
    if (isOnPhone && forms.get().drafts[key] === filled.draft)
      dropTypedCheckin(report.user_id, report.day_ymd, key);
    try {
      const { checkin, goal } = await postStrengthCheckin(report);
      await dropUnsentCheckin(report);
      if (!isSameMember()) return;
      takeSaved(filled, checkin);
      onSaved(goal);
      void loadSavedStrengthCheckins(report.user_id, report.exercise_id);
      alerts.show('Результат сохранён', 'Тренировка сохранена и доступна в истории.');
    } catch (error) {
      if (!isSameMember()) return;
      const waiting = forms.get().unsent[report.day_ymd];
      if (!waiting || waiting.draft === filled.draft) markUnsent(filled, isOnPhone);
      alerts.show('Ошибка', refusalText(error, 'Не удалось сохранить силовой результат.'));
    } finally {
      forms.patch({ saving: forms.get().saving.filter((other) => other !== key) });
    }
  }

  async function submitCheckin(target: CheckinTarget) {
    const draft = draftOf(target);
    if (draft.saved) return;
    const objection = checkinObjection(draft, target);
    if (objection) return alerts.show('Результат', objection);
    const filled = filledFor(target, draft);
    const waiting = forms.get().unsent[target.day.ymd];
    if (waiting) markUnsent(filled, waiting.isOnPhone);
    await send(filled);
  }

  async function resend(ymd: string) {
    const waiting = forms.get().unsent[ymd];
    if (waiting) await send(waiting);
  }

  return {
    history,
    forms,
    patchCheckin,
    patchSetResult,
    submitCheckin,
    resend,
    recall,
    loadSavedStrengthCheckins,
  };
}
