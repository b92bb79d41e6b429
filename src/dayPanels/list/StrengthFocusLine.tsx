/*
 * Shows one line about the strength session that strengthFocusPreview finds in the tab's week, and
 * nothing when it finds none.
 */
import { useMemo, useSyncExternalStore } from 'react';
import { firstTextAt, readTexts, valuesAt } from '@/lib/read';
import { ListRow } from '@/ui/ListRow';
import type { PanelsPlanTab } from '../planTab';
import { strengthFocusPreview } from './strengthFocusPreview';

/** The week's strength work that is due. Nothing for a member without such a goal. */
export function StrengthFocusLine({ tab }: { tab: PanelsPlanTab }) {
  const { weekRows, apiPlan } = useSyncExternalStore(tab.subscribe, tab.get);
  // Without a plan this is NaN, which `||` turns into the first day.
  const todayIndex = Number(apiPlan?.plan_today_day_index) || 0;
  const focus = useMemo(() => strengthFocusPreview(weekRows, todayIndex), [weekRows, todayIndex]);
  if (!focus) return null;
  // When both texts are absent the join is empty, and the day type's label is shown instead.
  const details = readTexts(valuesAt(focus, ['exercise_title', 'preview.today_label']));
  return (
    <ListRow
      icon="dumbbell"
      title={focus._preview_mode === 'today' ? 'Сила сегодня' : 'Ближайшая силовая'}
      subtitle={details.join(' · ') || firstTextAt(focus, 'day_type_label')}
    />
  );
}
