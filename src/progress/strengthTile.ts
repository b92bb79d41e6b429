/*
 * Chooses the three texts of the strength card from the member's goal and the next planned test
 * day. strengthTile tries the cases in a fixed order and returns at the first that fits, so moving
 * a branch changes which one wins. The two helpers read the goal and give null when it holds too
 * little to show.
 */
import { readLenientNumber, readPath } from '@/lib/read';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';
import { fmtNum, shortYmd } from './figureTexts';
import type { ProgressState } from './progressState';

const DEFAULT_TITLE = 'Силовая цель';

/** The result that the service has confirmed. */
function strengthVerifiedDisplay(goal: StrengthGoal | null) {
  if (!goal) return null;
  const { verified_weight_kg: load, verified_extra_weight_kg: extra, verified_reps: reps } = goal;
  // Extra weight goes before a plain load and is marked with a plus, so 12.5 with 8 repetitions
  // reads "+12.5 кг × 8". With neither weight, repetitions alone still make a result.
  const weight = extra !== null ? `+${fmtNum(extra)} кг` : load !== null && `${fmtNum(load)} кг`;
  if (!weight && reps === null) return null;
  return {
    value: weight ? weight + (reps === null ? '' : ` × ${fmtNum(reps, 0)}`) : `${fmtNum(reps, 0)} повт.`,
    detail: goal.resolved_state?.exercise_title ?? DEFAULT_TITLE,
    date: goal.verified_checkin_day_ymd || goal.verified_at,
  };
}

/** Until the next test is due; null when the service has no such plan. */
function strengthTestSessionsRemaining(goal: StrengthGoal | null): number | null {
  const policy = readPath(goal, 'resolved_state.strategy.test_policy');
  const target = readLenientNumber(readPath(policy, 'target_interval_sessions'));
  const done = readLenientNumber(readPath(policy, 'sessions_since_test'));
  // Rounded up, so that part of a session counts as a whole one, and held at 0 once the interval
  // has passed.
  return target === null || done === null ? null : Math.max(0, Math.ceil(target - done));
}

/** The overview's strength card: the next test if one is known, else the last result, else how far off the test is. */
export function strengthTile({
  strengthGoal: goal,
  nextStrengthTestYmd,
}: Pick<ProgressState, 'strengthGoal' | 'nextStrengthTestYmd'>) {
  const verified = strengthVerifiedDisplay(goal);
  // An arranged assessment is shown even when a result has been verified, whereas a merely planned
  // test gives way to that result.
  const testDay = goal?.active_assessment?.scheduled_ymd || (verified ? null : nextStrengthTestYmd);
  const exercise = goal?.resolved_state?.exercise_title ?? DEFAULT_TITLE;
  const isDue = readPath(goal, 'resolved_state.strategy.test_policy.due') === true;

  // A test can be due with no known day; the card then says "эта неделя", and this too goes before
  // a verified result.
  if (testDay || isDue) {
    const title = (testDay && goal?.active_assessment?.exercise_title) || exercise;
    return {
      strengthValue: testDay ? shortYmd(testDay) : 'эта неделя',
      strengthDetail: 'Следующий силовой чек-ин',
      strengthHint: `${title} · открыть`,
    };
  }
  if (verified) {
    // A result may have no date, in which case the hint leaves it out.
    const day = shortYmd(verified.date);
    return {
      strengthValue: verified.value,
      strengthDetail: verified.detail,
      strengthHint: day ? `Проверка ${day} · открыть` : 'открыть',
    };
  }
  const sessions = strengthTestSessionsRemaining(goal);
  return {
    strengthValue: sessions === null ? '—' : `${sessions} зан.`,
    strengthDetail: goal?.enabled ? 'До следующей проверки' : 'Силовая цель не включена',
    strengthHint: 'Открыть силовой блок',
  };
}
