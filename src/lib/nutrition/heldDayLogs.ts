/**
 * The one place of a member's food logs: each day whole, as the service last gave it, with the recent days on the
 * disk too. The log's clients put every answer in here, and screens draw from here. A day that isn't held is
 * unknown, which is not the same as empty.
 */
import { createStore } from '../createStore';
import { addDays, localToday } from '../localDay';
import { isRecord, readRecord, readText } from '../read';
import { onClear } from '../session/memberData';
import { createStoredRecord } from '../storedRecord';
import type { NutritionDayLog, NutritionLogPlace, NutritionLogScope } from './dayLog';
import { LOG_LISTS, listsIn, withList } from './dayLogLists';

/** By day. The record, and each log in it, stays the same object until it changes. */
type DayLogs = Readonly<Record<string, NutritionDayLog>>;

const NO_LOGS: DayLogs = {};
const KEPT_PAST_DAYS = 6;

const held = createStore<Record<string, DayLogs>>({});
const recalls = new Map<string, Promise<void>>();
/** For each list of each day: the turn at which its last answered write left, and the one as of which it is known. */
const ages = new Map<string, { written: number; known: number }>();
let turn = 0;
let clearedAt = 0;

const storedLogs = createStoredRecord<{ logs: DayLogs }>('dayLogs', {
  version: 1,
  maxChars: 400_000,
  decode: ({ logs, userId }) => ({ logs: Object.fromEntries(logsOf(readText(userId), readRecord(logs))) }),
});

onClear('dayLogs', () => {
  clearedAt = ++turn;
  recalls.clear();
  ages.clear();
  held.set({});
});

export const subscribeDayLogs = held.subscribe;
const getHeldDayLogs = (userId: string): DayLogs => held.get()[userId] ?? NO_LOGS;
export const getHeldDayLog = (userId: string, ymd: string): NutritionDayLog | null =>
  getHeldDayLogs(userId)[ymd] ?? null;

/** Brings the stored days into memory, once. Never fails. */
export function recallDayLogs(userId: string): Promise<void> {
  const started = ++turn;
  const recall =
    recalls.get(userId) ??
    storedLogs.read(userId).then((stored) => {
      if (stored && started > clearedAt) held.patch({ [userId]: stored.logs });
    });
  recalls.set(userId, recall);
  return recall;
}

/** Tells the listener the member's logs now, after the disk has been read, and after every change. */
export function followDayLogs(userId: string, listener: (logs: DayLogs) => void): () => void {
  const tell = () => listener(getHeldDayLogs(userId));
  const stop = subscribeDayLogs(tell);
  if (userId) void recallDayLogs(userId);
  tell();
  return stop;
}

/** Call as a read leaves, and give the result its logs by day. They are as old as the request. */
export function awaitLogRead(userId: string, list?: NutritionLogScope | '' | null) {
  const sent = ++turn;
  const recalled = recallDayLogs(userId);
  return async (logs: Record<string, unknown>) => {
    await recalled;
    // One list alone would pass for all that was eaten that day.
    const usable = logsOf(userId, logs).filter(([ymd]) => !list || getHeldDayLog(userId, ymd));
    take(userId, usable, { list, sent, isWrite: false });
  };
}

/** The same for a write, whose log is as new as its arrival: a read that left meanwhile may have missed it. */
export function awaitLogWrite({ user_id: userId, ymd, list_scope: list }: NutritionLogPlace) {
  const sent = ++turn;
  const recalled = recallDayLogs(userId);
  return async (log: unknown) => {
    await recalled;
    take(userId, logsOf(userId, { [ymd]: log }), { list, sent, isWrite: true });
  };
}

/** Those that are logs of that member and of the day they stand under. */
function logsOf(userId: string, logs: Record<string, unknown>) {
  return Object.entries(logs).filter((entry): entry is [string, NutritionDayLog] => {
    const [ymd, log] = entry;
    if (!isRecord(log) || !Array.isArray(log.items)) return false;
    return ['', userId].includes(readText(log.user_id)) && ['', ymd].includes(readText(log.ymd).slice(0, 10));
  });
}

type Asked = { list?: NutritionLogScope | '' | null; sent: number; isWrite: boolean };

function take(userId: string, answers: [string, NutritionDayLog][], asked: Asked) {
  if (asked.sent < clearedAt) return;
  const before = getHeldDayLogs(userId);
  const changed = answers.flatMap(([ymd, answer]) => {
    const lists = listsIn(answer, asked.list).filter((list) => claim(`${userId} ${ymd} ${list}`, asked));
    const old = before[ymd];
    const log =
      !old || lists.length === LOG_LISTS.length
        ? answer
        : lists.reduce((day, list) => withList(day, list, answer), old);
    return JSON.stringify(log) === JSON.stringify(old) ? [] : [[ymd, log] as const];
  });
  if (changed.length === 0) return;

  const logs = { ...before, ...Object.fromEntries(changed) };
  const recent = Object.entries(logs).filter(([ymd]) => isRecent(ymd));
  if (changed.some(([ymd]) => isRecent(ymd)))
    void storedLogs.write(userId, { logs: Object.fromEntries(recent) });
  held.patch({ [userId]: logs });
}

/** Whether the answer is newer than the list that is held. If it is, it counts as held from now on. */
function claim(key: string, { sent, isWrite }: Asked): boolean {
  const age = ages.get(key) ?? { written: 0, known: 0 };
  if (sent < (isWrite ? age.written : age.known)) return false;
  ages.set(key, isWrite ? { written: sent, known: ++turn } : { ...age, known: sent });
  return true;
}

/** With tomorrow, which may already be the service's today. */
function isRecent(ymd: string): boolean {
  const today = localToday();
  return ymd >= addDays(today, -KEPT_PAST_DAYS) && ymd <= addDays(today, 1);
}
