import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import { localToday } from '@/lib/localDay';
import { createNewestRun } from '@/lib/newestRun';
import { watchMember } from '@/lib/session/memberTurn';
import {
  type CheckinPage,
  listStrengthCheckins,
  postStrengthCheckin,
  readCheckin,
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
  laidOver,
  makeStrengthCheckinKey,
  type SetResult,
  type StrengthCheckinDraft,
} from './checkinDraft';
import { keptJournal } from './keptJournal';
import {
  dropUnsavedCheckin,
  keepUnsavedCheckin,
  readUnsavedCheckins,
  type UnsavedCheckin,
} from './unsavedCheckins';

export interface History {
  /** Newest first. */
  entries: StrengthCheckin[];
  nextBefore: string | null;
  busy: boolean;
  error: string;
}

interface Forms {
  /** By check-in key: the days whose form holds what the service lacks. */
  unsaved: Record<string, UnsavedCheckin | undefined>;
  /** Keys of those that are on their way. */
  saving: string[];
}

export type Checkins = ReturnType<typeof createCheckins>;

export const keyOf = ({ exerciseId, day }: CheckinTarget) => makeStrengthCheckinKey(exerciseId, day);

export const keyOfSaved = (checkin: StrengthCheckin, exerciseId = '') =>
  makeStrengthCheckinKey(checkin.exercise_id || exerciseId, {
    ymd: checkin.day_ymd,
    weekIndex: checkin.week_index,
    dayIndex: checkin.day_index,
  });

/** The day's form: as it was typed, else as it was saved, else as it is planned. */
export function formOf(target: CheckinTarget, { unsaved }: Forms, { entries }: History) {
  const key = keyOf(target);
  const typed = unsaved[key];
  if (typed) return typed.draft;
  const entry = entries.find((saved) => keyOfSaved(saved, target.exerciseId) === key);
  return entry ? draftOfSaved(entry) : buildInitialCheckin(target.day.strength);
}

const SAVED_MEANWHILE =
  'Этот день тем временем уже записан. Твои изменения внесены поверх: проверь и сохрани ещё раз.';

const sameFigures = (one: StrengthCheckinDraft, other: StrengthCheckinDraft) =>
  JSON.stringify({ ...one, saved: true }) === JSON.stringify({ ...other, saved: true });

/** The saved results and the days' forms. Two stores, so that typing doesn't redraw the journal. */
export function createCheckins(onSaved: (goal: StrengthGoal | null) => void) {
  const history = createStore<History>({ entries: [], nextBefore: null, busy: false, error: '' });
  const forms = createStore<Forms>({ unsaved: {}, saving: [] });
  const loads = createNewestRun();

  function put(key: string, form: UnsavedCheckin | undefined) {
    forms.patch({ unsaved: { ...forms.get().unsaved, [key]: form } });
  }

  async function keep(userId: string, key: string, form: UnsavedCheckin) {
    put(key, form);
    // The plan of a day to come may still change, and its form with it.
    if (form.about.day_ymd > localToday()) return;
    const isInMemoryOnly = !(await keepUnsavedCheckin(userId, form));
    const now = forms.get().unsaved[key];
    if (now && !!now.isInMemoryOnly !== isInMemoryOnly) put(key, { ...now, isInMemoryOnly });
  }

  /** What the phone holds: the newest saved results, and the forms that were left unsaved. */
  async function recall(userId: string) {
    const [journal, unsaved] = await Promise.all([keptJournal.read(userId), readUnsavedCheckins(userId)]);
    for (const form of unsaved) put(keyOfSaved(form.about), form);
    if (journal) showPage(userId, journal);
  }

  function patchCheckin(target: CheckinTarget, changes: Partial<StrengthCheckinDraft>) {
    const key = keyOf(target);
    const { planStartYmd, userId } = target;
    const opened = formOf(target, forms.get(), history.get());
    const draft = { ...opened, ...changes, saved: false };
    const begun = { opened, planStartYmd, isSubmitted: false, isOverOther: false };
    const about = readCheckin({ ...checkinReport(draft, target) });
    void keep(userId, key, { ...begun, ...forms.get().unsaved[key], draft, about });
  }

  function patchSetResult(target: CheckinTarget, position: number, changes: Partial<SetResult>) {
    const { set_results } = formOf(target, forms.get(), history.get());
    const sets = set_results.map((set, at) => (at === position ? { ...set, ...changes } : set));
    patchCheckin(target, { set_results: sets });
  }

  /**
   * For a result that the service has: what the member has changed in the day's form stays, over what is true by now.
   * `sent` is the form that has become this result.
   */
  function takeResult(userId: string, key: string, entry: StrengthCheckin, sent?: StrengthCheckinDraft) {
    const form = forms.get().unsaved[key];
    const saved = draftOfSaved(entry);
    if (!form || (!sent && sameFigures(saved, form.opened))) return;
    const draft = laidOver(saved, form.draft, sent ?? form.opened);
    // After a lost answer the form's own result comes back, with "8" for what was typed as "8,0".
    if (sameFigures(draft, saved) || sameFigures(draftOfSaved(form.about), saved)) {
      put(key, undefined);
      void dropUnsavedCheckin(userId, form.about);
    } else {
      const isSubmitted = !sent && form.isSubmitted;
      void keep(userId, key, { ...form, draft, opened: saved, isSubmitted, isOverOther: !sent });
    }
  }

  /** The first page replaces the journal; an older one is added to it. */
  function showPage(userId: string, { items, nextBefore }: CheckinPage, exerciseId = '', isOlder = false) {
    const kept = isOlder ? history.get().entries : [];
    const added = items.filter((item) => !kept.some((entry) => entry.day_ymd === item.day_ymd));
    history.set({ entries: [...kept, ...added], nextBefore, busy: false, error: '' });
    for (const item of items) takeResult(userId, keyOfSaved(item, exerciseId), item);
  }

  async function loadSavedStrengthCheckins(userId: string, exerciseId: string, before?: string) {
    const run = loads.begin();
    history.patch({ busy: true });
    const page = await listStrengthCheckins(userId, before, run.signal).catch(() => null);
    if (!run.isCurrent()) return;
    if (!page)
      return history.patch({ busy: false, error: 'Не удалось загрузить историю. Повторите попытку.' });

    showPage(userId, page, exerciseId, !!before);
    if (!before) void keptJournal.write(userId, page);
  }

  function addToJournal(userId: string, saved: StrengthCheckin) {
    const addTo = (entries: StrengthCheckin[] = []) => [
      saved,
      ...entries.filter((entry) => entry.day_ymd !== saved.day_ymd),
    ];
    history.patch({ entries: addTo(history.get().entries) });
    void keptJournal.update(userId, (page) => ({
      items: addTo(page?.items),
      nextBefore: page?.nextBefore ?? null,
    }));
  }

  async function submitCheckin(target: CheckinTarget) {
    const { userId } = target;
    const key = keyOf(target);
    const draft = formOf(target, forms.get(), history.get());
    if (draft.saved || forms.get().saving.includes(key)) return;
    const objection = checkinObjection(draft, target);
    if (objection) return alerts.show('Результат', objection);
    const report = checkinReport(draft, target);
    const form = forms.get().unsaved[key];
    const isSameMember = watchMember();
    forms.patch({ saving: [...forms.get().saving, key] });
    // Stored first: the app may be killed while the request hangs.
    if (form) await keepUnsavedCheckin(userId, { ...form, isSubmitted: true });
    try {
      // A save replaces the day's whole result, and somebody may have saved one since the form was begun.
      await loadSavedStrengthCheckins(userId, report.exercise_id);
      if (!isSameMember()) return;
      const current = forms.get().unsaved[key];
      if (current && current.opened !== form?.opened) return alerts.show('Результат', SAVED_MEANWHILE);
      const { checkin, goal } = await postStrengthCheckin(report);
      if (!isSameMember()) return;
      const saved = { ...(checkin ?? report), day_ymd: report.day_ymd };
      addToJournal(userId, saved);
      takeResult(userId, key, saved, draft);
      onSaved(goal);
      void loadSavedStrengthCheckins(userId, report.exercise_id);
      alerts.show('Результат сохранён', 'Тренировка сохранена и доступна в истории.');
    } catch (error) {
      if (!isSameMember()) return;
      const now = forms.get().unsaved[key];
      if (now) void keep(userId, key, { ...now, isSubmitted: true });
      alerts.show('Ошибка', refusalText(error, 'Не удалось сохранить силовой результат.'));
    } finally {
      forms.patch({ saving: forms.get().saving.filter((other) => other !== key) });
    }
  }

  /** Gives the form back to the saved result, or to the plan. */
  function discard(target: CheckinTarget) {
    const key = keyOf(target);
    const form = forms.get().unsaved[key];
    put(key, undefined);
    if (form) void dropUnsavedCheckin(target.userId, form.about);
  }

  return {
    history,
    forms,
    patchCheckin,
    patchSetResult,
    submitCheckin,
    discard,
    recall,
    loadSavedStrengthCheckins,
  };
}
