import { firstText, readList, readPath, readRecord, readText } from '@/lib/read';

const USUAL_TARGET = 10_000;
const STEP_FIELDS = ['steps', 'payload.steps', 'answers.steps', 'daily.steps'];

export interface StepsGoal {
  /** Null until a check-in of the day tells. */
  count: number | null;
  target: number;
  targetLabel: string;
}

export function stepsGoal(plan: unknown, checkins: unknown, localToday: string): StepsGoal {
  const context = readPath(plan, 'daily_checkin_context');
  const checkinYmd = firstText(
    readPath(context, 'ymd'),
    readPath(plan, 'server_today_ymd'),
    localToday,
  ).slice(0, 10);
  const given = Number(readPath(context, 'walking.target_steps'));
  const target = Number.isFinite(given) && given > 0 ? given : USUAL_TARGET;
  return {
    count: stepsOfDay(checkins, checkinYmd),
    target,
    targetLabel: String(Math.round(target)).replace(/\B(?=(\d{3})+$)/g, ' '),
  };
}

function stepsOfDay(checkins: unknown, ymd: string): number | null {
  const checkin = readList(checkins)
    .map(readRecord)
    .find(({ kind, date }) => kind === 'daily' && readText(date).slice(0, 10) === ymd);
  const steps = Number(
    STEP_FIELDS.map((path) => readPath(checkin, path)).reduce((found, next) => found ?? next),
  );
  return Number.isFinite(steps) && steps >= 0 ? steps : null;
}
