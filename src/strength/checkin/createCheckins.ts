import { createStore } from '@/lib/createStore';
import { createNewestRun } from '@/lib/newestRun';
import { watchMember } from '@/lib/session/memberTurn';
import {
  listStrengthCheckins,
  postStrengthCheckin,
  type StrengthCheckin,
} from '@/lib/strength/checkinsClient';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';
import { alerts } from '@/platform/alerts';
import { refusalText } from '../refusalText';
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

export interface History {
  /** Newest first. */
  entries: StrengthCheckin[];
  nextBefore: string | null;
  busy: boolean;
  error: string;
}

interface Forms {
  drafts: Record<string, StrengthCheckinDraft>;
  /** Keys of the drafts that are on their way. */
  saving: string[];
}

export type Checkins = ReturnType<typeof createCheckins>;

export const keyOf = ({ exerciseId, day }: CheckinTarget) => makeStrengthCheckinKey(exerciseId, day);

/** The saved results and the days' forms. Two stores, so that typing doesn't redraw the journal. */
export function createCheckins(onSaved: (goal: StrengthGoal | null) => void) {
  const history = createStore<History>({ entries: [], nextBefore: null, busy: false, error: '' });
  const forms = createStore<Forms>({ drafts: {}, saving: [] });
  const loads = createNewestRun();

  const draftOf = (target: CheckinTarget) =>
    forms.get().drafts[keyOf(target)] ?? buildInitialCheckin(target.day.strength);

  function putDraft(target: CheckinTarget, draft: StrengthCheckinDraft) {
    forms.patch({ drafts: { ...forms.get().drafts, [keyOf(target)]: draft } });
  }

  function patchCheckin(target: CheckinTarget, changes: Partial<StrengthCheckinDraft>) {
    putDraft(target, { ...draftOf(target), ...changes, saved: false });
  }

  function patchSetResult(target: CheckinTarget, position: number, changes: Partial<SetResult>) {
    const sets = draftOf(target).set_results.map((set, at) =>
      at === position ? { ...set, ...changes } : set,
    );
    patchCheckin(target, { set_results: sets });
  }

  /** The first page replaces the journal; an older one, asked for by its mark, is added to it. */
  async function loadSavedStrengthCheckins(userId: string, exerciseId: string, before?: string) {
    const run = loads.begin();
    history.patch({ busy: true });
    const page = await listStrengthCheckins(userId, before, run.signal).catch(() => null);
    if (!run.isCurrent()) return;
    if (!page)
      return history.patch({ busy: false, error: 'Не удалось загрузить историю. Повторите попытку.' });

    const kept = before ? history.get().entries : [];
    const added = page.items.filter((item) => !kept.some((entry) => entry.day_ymd === item.day_ymd));
    const held = Object.entries(forms.get().drafts);
    const loaded = page.items.map((item) => {
      const day = { ymd: item.day_ymd, weekIndex: item.week_index, dayIndex: item.day_index };
      return [makeStrengthCheckinKey(item.exercise_id || exerciseId, day), draftOfSaved(item)] as const;
    });
    const unsaved = held.filter(([, draft]) => !draft.saved);
    forms.patch({ drafts: Object.fromEntries([...(before ? held : []), ...loaded, ...unsaved]) });
    history.set({ entries: [...kept, ...added], nextBefore: page.nextBefore, busy: false, error: '' });
  }

  async function submitCheckin(target: CheckinTarget) {
    const [key, sent] = [keyOf(target), draftOf(target)];
    if (sent.saved || forms.get().saving.includes(key)) return;
    const objection = checkinObjection(sent, target);
    if (objection) return alerts.show('Результат', objection);

    const isSameMember = watchMember();
    forms.patch({ saving: [...forms.get().saving, key] });
    try {
      const { checkin, goal } = await postStrengthCheckin(checkinReport(sent, target));
      if (!isSameMember()) return;
      // What was typed meanwhile has not been saved.
      if (draftOf(target) === sent) putDraft(target, { ...sent, saved: true });
      if (checkin) {
        const others = history.get().entries.filter((entry) => entry.day_ymd !== target.day.ymd);
        history.patch({ entries: [{ ...checkin, day_ymd: target.day.ymd }, ...others] });
      }
      onSaved(goal);
      void loadSavedStrengthCheckins(target.userId, target.exerciseId);
      alerts.show('Результат сохранён', 'Тренировка сохранена и доступна в истории.');
    } catch (error) {
      if (isSameMember())
        alerts.show('Ошибка', refusalText(error, 'Не удалось сохранить силовой результат.'));
    } finally {
      forms.patch({ saving: forms.get().saving.filter((other) => other !== key) });
    }
  }

  return { history, forms, patchCheckin, patchSetResult, submitCheckin, loadSavedStrengthCheckins };
}
