/*
 * Keeps the editor's day log and its fallback meal schedule current. A change of user, day or
 * saving state renews the subscription to held logs, whose callback copies the current day's log
 * into the editor. The returned reload fetches log and schedule together and ends in the same copy
 * step.
 */
import { num } from '@/lib/autoPlan/figures';
import { getNutritionDayLog } from '@/lib/nutrition/dayLogClient';
import { followDayLogs, getHeldDayLog } from '@/lib/nutrition/heldDayLogs';
import { canonicalMealScheduleForCount } from '@/lib/nutrition/mealSchedule';
import { getFullProfile } from '@/lib/profile/profileStore';
import type { EditorCore } from './editorCore';
import { type EditorStore, unlessSame } from './editorStore';

export function createDayLogLoader(editor: EditorStore, activeUserId: EditorCore['activeUserId']) {
  function showDayLog() {
    const { currentUserId, ymd } = editor.get();
    editor.set({ dayLog: getHeldDayLog(currentUserId, ymd) });
  }

  // An edit of a confirmed meal passes through logs that lack its food. It says itself when there is one to show.
  editor.watch(
    (state) => [state.currentUserId, state.ymd, state.saving],
    ({ currentUserId, saving }) => (saving ? undefined : followDayLogs(currentUserId, showDayLog)),
  );

  async function loadSchedule() {
    const mealsPerDay = num((await getFullProfile()).nutrition_preferences.meals_per_day);
    const schedule = canonicalMealScheduleForCount(Math.round(mealsPerDay));
    editor.set({ heldSchedule: unlessSame(editor.get().heldSchedule, schedule) });
  }

  async function reloadDayLog() {
    const userId = editor.get().ymd && (await activeUserId());
    if (!userId) return;
    // User and day are read from the store again once the log has arrived, so an answer for a day
    // left meanwhile shows the current day's held log.
    await Promise.all([loadSchedule(), getNutritionDayLog(userId, editor.get().ymd).then(showDayLog)]);
  }

  return { reloadDayLog, showDayLog };
}
