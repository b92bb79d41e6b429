import type { ScheduleCommand } from '@/coaching/clients/createScheduleClient';
import type { ScheduleDayPage } from '@/coaching/clients/records/schedule';
import type { DayMarks } from '@/coaching/kit/TrainingCalendar';
import { coachingSchedule } from '@/coaching/transport/coachingClients';
import { createStore } from '@/lib/createStore';
import { messageOf } from '@/lib/failureText';
import type { LocalDay } from '@/lib/localDay';
import { createNewestRun } from '@/lib/newestRun';
import { readRecord } from '@/lib/read';
import { watchMember } from '@/lib/session/memberTurn';
import { appEvents } from '@/platform/appEvents';
import { appState } from '@/platform/appState';
import { dayPages } from './dayPages';
import { FINAL_STATUSES, scheduleDelivery } from './scheduleDelivery';

interface TrainerScheduleState {
  /** Null until the day has been read once. */
  page: ScheduleDayPage | null;
  busy: boolean;
  saving: boolean;
  /** Of the last reading or saving, whichever came later. */
  error: string;
  /** A change without an answer. Nothing else can be saved before it. */
  pending: ScheduleCommand | null;
  /** Of the month that the calendar shows. */
  marks: DayMarks;
}

const NOTHING: TrainerScheduleState = {
  page: null,
  busy: false,
  saving: false,
  error: '',
  pending: null,
  marks: {},
};

export const UNCONFIRMED =
  'Не удалось подтвердить сохранение. Закройте панель и нажмите «Проверить сохранение предыдущей записи».';

/** One day of the trainer's calendar, and the way to change it. */
export function createTrainerSchedule(owner: string) {
  const store = createStore(NOTHING);
  const loads = createNewestRun();
  const months = createNewestRun();
  let day: LocalDay | null = null;
  let isOpen = false;

  async function readPage(asked: LocalDay, isCurrent: () => boolean) {
    const page = await coachingSchedule.day(owner, asked);
    if (!isCurrent()) return;
    dayPages.keep(owner, page);
    store.patch({ page });
  }

  async function readSlot(isCurrent: () => boolean) {
    const pending = await scheduleDelivery.pending(owner);
    if (isCurrent()) store.patch({ pending });
  }

  async function load(): Promise<void> {
    if (!day || !isOpen) return;
    const { isCurrent } = loads.begin();
    store.patch({ busy: true, error: '' });
    const succeeds = (reading: Promise<void>) =>
      reading.then(
        () => true,
        () => false,
      );
    const isPageRead = await succeeds(readPage(day, isCurrent));
    // What waits on the phone can be told without a connection. After the page: a save may have failed meanwhile.
    const isSlotRead = await succeeds(readSlot(isCurrent));
    if (!isCurrent()) return;
    const error =
      isPageRead && isSlotRead ? '' : 'Не удалось загрузить расписание. Сохранённые записи не потеряны.';
    store.patch({ busy: false, error });
  }

  /** Tells whether the service has confirmed it. */
  async function save(command: ScheduleCommand): Promise<boolean> {
    if (store.get().saving) return false;
    const isSameMember = watchMember();
    store.patch({ saving: true, error: '' });
    try {
      await scheduleDelivery.deliver(owner, command);
    } catch (error) {
      await readSlot(isSameMember).catch(() => {});
      store.patch({ saving: false, error: refusalText(error) });
      return false;
    }
    dayPages.dropAllOf(owner);
    store.patch({ saving: false });
    if (isSameMember()) {
      store.patch({ pending: null });
      void load();
    }
    return true;
  }

  async function loadMonth(shown: LocalDay): Promise<void> {
    const { isCurrent } = months.begin();
    const page = await coachingSchedule.day(owner, shown).catch(() => null);
    if (!isCurrent()) return;
    const marks = (page?.month ?? []).map((each) => [
      each.day,
      each.count === each.attended ? 'completed' : 'planned',
    ]);
    store.patch({ marks: Object.fromEntries(marks) as DayMarks });
  }

  function disown() {
    loads.cancel();
    store.patch({ busy: false });
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    load: () => void load(),
    loadMonth: (shown: LocalDay) => void loadMonth(shown),
    save,

    showDay(next: LocalDay) {
      if (next !== day) store.patch({ page: dayPages.get(owner, next) });
      day = next;
      void load();
    },

    /** For as long as the panel exists. */
    open(): () => void {
      isOpen = true;
      const stops = [
        appState.subscribe((isActive) => (isActive ? void load() : disown())),
        appEvents.listen('velmo.auth.session.invalidated', () => {
          disown();
          months.cancel();
          dayPages.clear();
          store.patch({ page: null, pending: null, marks: {} });
        }),
      ];
      return () => {
        isOpen = false;
        loads.cancel();
        months.cancel();
        stops.forEach((stop) => stop());
      };
    },
  };
}

function refusalText(error: unknown): string {
  const { status } = readRecord(error);
  if (status === 403) return 'Нет доступа к этой записи.';
  // Nothing waits after the others that refuse for good, so there would be nothing to check.
  const isRefused = FINAL_STATUSES.includes(Number(status));
  return isRefused ? messageOf(error) : UNCONFIRMED;
}
