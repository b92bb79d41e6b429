/*
 * Runs the weekly report from typing to a saved week. Edits go into the progress store and are
 * tied to the week they were made for, while photos and open parts stay in a small form store. A
 * submit may first ask about few training days, then checks the week and the figures, uploads
 * photos, posts the record and brings plan and tab up to date. Typed values are cleared only after
 * all that, so a failure leaves them for another try. After each wait the code checks that the
 * same member is still signed in. The returned open has to be called for the clean-up at a new
 * week or member.
 */
import { API_BASE } from '@/lib/api/apiAccess';
import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import { localToday } from '@/lib/localDay';
import { errorFields, log } from '@/lib/log';
import { prefetchCanonicalNextWeekPlan } from '@/lib/plan/nextWeekPrefetch';
import { clearPlanRequestCache } from '@/lib/planStore/planRequestCache';
import { applyWeeklyCheckinPlanSync } from '@/lib/planStore/planReceipts';
import type { ProfileV2 } from '@/lib/profile/profileRecord';
import { getFullProfile } from '@/lib/profile/profileStore';
import { invalidateProgressSnapshot } from '@/lib/progress/progressSnapshotStore';
import { type JsonRecord, readLenientNumber, readPath, readRecord } from '@/lib/read';
import { memberTurn, watchMember } from '@/lib/session/memberTurn';
import type { Stop } from '@/lib/watchedStore';
import { alerts } from '@/platform/alerts';
import { suspiciousWeeklyWeight } from '../bodyHistory';
import type { Progress } from '../createProgress';
import { type BodyPhotos, type PhotoReferences, uploadWeeklyPhotos } from '../photos/photoAnalysis';
import { pickBodyPhoto } from '../photos/pickBodyPhoto';
import type { ProgressEdits } from '../progressState';
import type { BodyField } from '../records/bodyFields';
import { parseMeasurements, weeklyCheckinOf } from './weeklyCheckin';
import { confirmsTrainingDays, postWeeklyCheckin, weeklyCheckinRecord } from './weeklyCheckinRecord';

export interface ReportForm {
  /**
   * Local picks by side. The object is replaced at each pick and never changed in place, since
   * photosOf recognises an earlier upload by its identity.
   */
  photos: Partial<BodyPhotos>;
  arePhotosOpen: boolean;
  areDaysOpen: boolean;
  isSaving: boolean;
}

/**
 * Both the starting state and the one that a change of member returns to, so it must not be
 * changed in place.
 */
const UNTOUCHED: ReportForm = { photos: {}, arePhotosOpen: false, areDaysOpen: false, isSaving: false };

export type WeeklyReport = ReturnType<typeof createWeeklyReport>;

/** The weekly report's form. What is typed and chosen lies with the tab's data, so that loads leave it alone. */
export function createWeeklyReport(progress: Progress) {
  const form = createStore(UNTOUCHED);
  /** Judged by this very day: the one that the tab shows may have begun before midnight. */
  const checkin = () => weeklyCheckinOf({ ...progress.get(), todayYmd: localToday() });
  /** The last day of the week that the typed report is for. Null while nobody knows which week waits. */
  let typedFor: string | null = null;
  /** Photos that have arrived before their report, which the member then saves once more, and the body they go with. */
  let arrived: { photos: Partial<BodyPhotos>; measured: string; references: PhotoReferences } | null = null;

  /** Another phone may have sent the report, and this app stay open until the next one is due. */
  function dropPastWeek() {
    const { weekTransition, typedMeasurements, chosenTrainingDays } = progress.get();
    // Without a transition the waiting week is unknown, and without typed values there is nothing
    // to drop. This also ends the round when the edit below brings the listener back, since both
    // values are null by then.
    if (!weekTransition || !typedFor || !(typedMeasurements || chosenTrainingDays)) return;
    // Days as year, month, day compare correctly as text: '2026-03-18' is later than '2026-03-11'.
    // An equal day keeps the text, as it is still the same week.
    if (checkin().weeklyCheckinTarget.weekEndYmd > typedFor) {
      // Goes straight to the store, because the local edit would mark the text as belonging to the
      // new week.
      progress.edit({ typedMeasurements: null, chosenTrainingDays: null });
    }
  }

  function edit(edits: Partial<ProgressEdits>) {
    // Set before the store changes. Otherwise dropPastWeek, which listens to that change, would
    // compare the new text with the week of an older one and could drop it at once.
    typedFor = progress.get().weekTransition && checkin().weeklyCheckinTarget.weekEndYmd;
    progress.edit(edits);
  }

  function editMeasurement(field: BodyField, text: string) {
    // Copies the whole draft, not just this field. From the first keystroke on, the other five
    // stay as they are shown too, even if a load brings new values.
    edit({ typedMeasurements: { ...progress.get().measurementDraft, [field]: text } });
  }

  function toggleTrainingDay(day: number) {
    const { nextTrainingDaysPref: days } = progress.get();
    // A shorter list means that the day was chosen, so it goes off: pressing 2 in [0, 2, 4] gives
    // [0, 4]. Otherwise it is added and sorted, so 0 pressed after [5] gives [0, 5]. The plain
    // sort compares texts, which is right for single digits only.
    const others = days.filter((other) => other !== day);
    const chosenTrainingDays = others.length < days.length ? others : [...days, day].sort();
    edit({ chosenTrainingDays });
  }

  async function pickWeeklyPhoto(side: keyof BodyPhotos) {
    // Taken before the gallery opens, as the member may change while it is up.
    const isSameMember = watchMember();
    const uri = await pickBodyPhoto({
      noAccess: ['Нет доступа', 'Разреши доступ к галерее, чтобы выбрать фото тела.'],
    });
    // Reads the form after the wait, so a photo of the other side picked meanwhile is kept.
    // Without a picked photo nothing changes.
    if (uri && isSameMember()) form.patch({ photos: { ...form.get().photos, [side]: uri } });
  }

  function submitWeeklyCheckin() {
    const { userId, nextTrainingDaysPref } = progress.get();
    // A second press during a save does nothing, which prevents a second report.
    if (form.get().isSaving) return;
    if (!userId) return alerts.show('Ошибка', 'Нет user_id');
    // Counts different days, so [1, 1, 3] counts as 2 and is asked about.
    const count = new Set(nextTrainingDaysPref).size;
    // Only one or two days lead to the question. None at all goes straight to the save, like three
    // or more.
    if (count !== 1 && count !== 2) return save();
    alerts.show(
      'Velmo рекомендует 3+ тренировок',
      `Вы выбрали ${count} тренировочн${count === 1 ? 'ый день' : 'ых дня/дней'}. Мы рекомендуем 3+ тренировок в неделю — так прогресс стабильнее, а план и питание точнее подстраиваются. Сохранить как есть?`,
      [
        { text: 'Изменить', style: 'cancel' },
        { text: 'Сохранить', onPress: () => void save() },
      ],
    );
  }

  async function save() {
    const { measurementDraft } = progress.get();
    // Checked here and not in the submit, so that an answer given to the question much later is
    // judged by the week as it stands then.
    if (!checkin().weeklyCheckinOpen) {
      return alerts.show('Рано', 'Недельное обновление доступно раз в 7 дней.');
    }
    // Null as soon as a figure is missing or unreadable, so what follows can count on six numbers.
    const body = parseMeasurements(measurementDraft);
    if (!body) {
      return alerts.show('Ошибка', 'Заполни замеры: вес, грудь, талия, бёдра, шея и бицепс.');
    }

    const isSameMember = watchMember();
    // No wait comes between the member's go-ahead and this line, so the lock is in place before
    // another press can be handled. The early returns below still pass through finally, which
    // opens it again.
    form.patch({ isSaving: true });
    try {
      const profile = await getFullProfile();
      if (!isSameMember()) return;
      if (isDoubtful(body, profile)) return;
      const reply = await send(body);
      if (!isSameMember()) return;
      await takeIn(reply, profile);
      // Taking the answer in involves several waits, so the member is checked once more before
      // anything is cleared or told.
      if (isSameMember()) tellSaved(reply);
    } catch (error) {
      log.warn('The weekly report was not saved', errorFields(error));
      // The log gets every failure, but a new member must not see an alert about the report of the
      // one before.
      if (isSameMember()) {
        alerts.show('Ошибка', refusalText(error, 'Не удалось сохранить недельное обновление.'));
      }
    } finally {
      // For another member the form has already been reset, and opening the lock here could
      // release a save of their own.
      if (isSameMember()) form.patch({ isSaving: false });
    }
  }

  /** Puts the last known weight into the form, for the member to judge. */
  function isDoubtful(body: Record<BodyField, number>, { basic }: ProfileV2): boolean {
    const profileWeightKg = readLenientNumber(basic.weight);
    const build = { profileWeightKg, heightCm: readLenientNumber(basic.height) };
    // Judges the weight against the profile and, beside it, against height and waist, as the
    // alert's text says.
    if (!suspiciousWeeklyWeight(body.weight_kg, build, body.waist_cm)) return false;
    // Only a known weight above 0 is put in. Without one the typed text stays, and just the alert
    // is shown.
    if (profileWeightKg && profileWeightKg > 0) editMeasurement('weight_kg', String(profileWeightKg));
    alerts.show(
      'Проверь вес',
      'Вес в форме сильно расходится с профилем или выглядит невозможным рядом с талией и ростом. Я подставил вес из профиля, проверь поле и сохрани ещё раз.',
    );
    return true;
  }

  async function send(body: Record<BodyField, number>): Promise<JsonRecord> {
    // Taken before the photos are uploaded, which may take a while, so the record carries the days
    // as they were when the save began.
    const state = progress.get();
    const todayYmd = localToday();
    const photos = await photosOf(body);
    const week = checkin().weeklyCheckinTarget;
    const record = weeklyCheckinRecord(state, { week, body, photos, todayYmd });
    const reply = await postWeeklyCheckin(state.userId, record);
    // The service may take the figures and still not confirm the days. Throwing leads to the alert
    // in save, before anything typed is cleared, so the same report can be sent again.
    if (!confirmsTrainingDays(reply, record)) {
      throw new Error(
        'Недельные данные сохранены, но сервер не подтвердил тренировочные дни. Нажмите «Сохранить» ещё раз.',
      );
    }
    return reply;
  }

  /** Those of today, or the two that were picked. One alone tells the service nothing and stays here. */
  async function photosOf(body: Record<BodyField, number>): Promise<PhotoReferences | null> {
    const { todayPhotoRun: run } = checkin();
    // Today's run wins over picked photos. This is also how a repeated save avoids a second upload
    // once the tab has loaded the run.
    if (run) {
      return {
        runId: run.run_id,
        date: run.day.slice(0, 10),
        frontUrl: run.front_photo,
        sideUrl: run.side_photo,
      };
    }
    const { photos } = form.get();
    const { front, side } = photos;
    if (!front || !side) return null;
    // Its figures have a part in the analysis, so photos of a body put right since are sent anew.
    const measured = JSON.stringify(body);
    // Both must match: the same picked photos and the same six figures. A waist put right from
    // 106.5 to 86.5 gives a different text, so the photos go out again.
    if (arrived?.photos === photos && arrived.measured === measured) return arrived.references;
    const { userId, goal } = progress.get();
    const report = { userId, body, photos: { front, side }, goal, todayYmd: localToday() };
    const references = await uploadWeeklyPhotos(report);
    // Remembered only after the upload succeeded. If the report then fails, the next try starts
    // from here.
    arrived = { photos, measured, references };
    return references;
  }

  /** The plan and the tab learn of the report before the member hears that it is saved. */
  async function takeIn(reply: JsonRecord, profile: ProfileV2) {
    // Read before the first wait, so all the steps below speak of the member who sent the report.
    const { userId, strengthGoal } = progress.get();
    await clearPlanRequestCache();
    // An answer without a plan part skips this block, but the tab is still reloaded below.
    if (reply.plan_sync) {
      applyWeeklyCheckinPlanSync({ query: { userId }, response: reply.plan_sync });
      const transition = readRecord(readPath(reply.plan_sync, 'plan_delta.week_transition.next_week_plan'));
      if (transition.available === true) {
        // Not awaited, as loading the next week early is only a help. Its failure is logged and
        // doesn't turn a saved report into an error.
        prefetchCanonicalNextWeekPlan({
          baseUrl: API_BASE,
          profile,
          userId,
          targetWeekIndex: transition.week_index,
          transition,
          strengthGoal,
        }).catch((error: unknown) => log.debug('The next week was not loaded', errorFields(error)));
      }
    }
    // The stored snapshot is invalidated before the load is asked for, so the tab doesn't go on
    // showing the week as unreported.
    await invalidateProgressSnapshot(userId, 'weekly_checkin_saved');
    await progress.requestProgressLoad({ force: true });
  }

  function tellSaved(reply: JsonRecord) {
    // Comes after the reload in takeIn, so the form falls back to the newly loaded figures and not
    // to those of the week before.
    progress.edit({ typedMeasurements: null, chosenTrainingDays: null });
    form.patch({ photos: {}, arePhotosOpen: false });
    // Only an explicit false gives the warning. An answer that doesn't mention the training counts
    // as a plain success.
    if (readPath(reply, 'training_sync.ok') === false) {
      alerts.show(
        'Недельное обновление сохранено',
        'Но тренировку не удалось отметить выполненной. Открой дневной план и проверь кнопку тренировки.',
      );
    } else {
      alerts.show('ОК', 'Недельное обновление сохранено');
    }
  }

  return {
    get: form.get,
    subscribe: form.subscribe,
    editMeasurement,
    toggleTrainingDay,
    pickWeeklyPhoto,
    submitWeeklyCheckin,
    toggleWeeklyPhotoPanel: () => form.patch({ arePhotosOpen: !form.get().arePhotosOpen }),
    toggleDays: () => form.patch({ areDaysOpen: !form.get().areDaysOpen }),

    // Starts the two clean-ups: one for text typed for a past week, one for the form of a former
    // member. The returned function ends both, so the caller must keep it and call it.
    open(): Stop {
      const stops = [progress.subscribe(dropPastWeek), memberTurn.subscribe(() => form.set(UNTOUCHED))];
      return () => stops.forEach((stop) => stop());
    },
  };
}
