import { num } from '@/lib/autoPlan/figures';
import { getNutritionDayLog } from '@/lib/nutrition/dayLogClient';
import { canonicalMealScheduleForCount } from '@/lib/nutrition/mealSchedule';
import { getFullProfile } from '@/lib/profile/profileStore';
import { isRecord } from '@/lib/read';
import type { EditorCore } from './editorCore';
import { type EditorStore, unlessSame } from './editorStore';

export function createDayLogLoader(editor: EditorStore, activeUserId: EditorCore['activeUserId']) {
  // A read is as old as its request, the answer to a write as new as its arrival.
  let lastTurn = 0;
  let shownTurn = 0;

  function show(dayLog: unknown, turn: number) {
    if (turn < shownTurn || !isRecord(dayLog)) return;
    shownTurn = turn;
    editor.set({ dayLog: unlessSame(editor.get().dayLog, dayLog) });
  }

  async function refreshFullDayFact(userId: string) {
    const turn = ++lastTurn;
    show(await getNutritionDayLog(userId, editor.get().ymd), turn);
  }

  async function loadSchedule() {
    const mealsPerDay = num((await getFullProfile()).nutrition_preferences.meals_per_day);
    const schedule = canonicalMealScheduleForCount(Math.round(mealsPerDay));
    editor.set({ heldSchedule: unlessSame(editor.get().heldSchedule, schedule) });
  }

  async function reloadDayLog() {
    const userId = editor.get().ymd && (await activeUserId());
    if (userId) await Promise.all([loadSchedule(), refreshFullDayFact(userId)]);
  }

  return { reloadDayLog, showDayLog: (dayLog: unknown) => show(dayLog, ++lastTurn) };
}
