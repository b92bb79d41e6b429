import { formatDayAndMonth, readLocalDay } from '@/lib/localDay';
import { formatNumber } from '@/lib/numbers';
import { plural } from '@/lib/plural';
import { type JsonRecord, readLenientNumber, readList, readRecord, readRecords, readText } from '@/lib/read';

const NUTRIENTS: Record<string, string> = { protein: ' белка', fat: ' жиров', carbs: ' углеводов' };

const MAX_DAYS = 7;
const MAX_REASONS = 6;

const readCount = (value: unknown) => Math.max(0, Math.round(readLenientNumber(value) ?? 0));

const allocationNumber = (value: unknown, maxDecimals = 1) =>
  formatNumber(readLenientNumber(value) ?? 0, maxDecimals);

const allocationDaysText = (count: number) => `${count} ${plural(count, 'день', 'дня', 'дней')}`;

function allocationDayLabel(ymd: unknown): string {
  const day = readLocalDay(ymd);
  return day ? formatDayAndMonth(day) : 'День';
}

function allocationMacroBlockerText({ macro, direction, absolute_gap, actual, target }: JsonRecord): string {
  const amount = (value: unknown) => `${allocationNumber(value)} ${macro === 'kcal' ? 'ккал' : 'г'}`;
  const lead = direction === 'excess' ? 'Выше цели на' : 'Не хватает';
  const nutrient = NUTRIENTS[readText(macro)] ?? '';
  return `${lead} ${amount(absolute_gap)}${nutrient}. Сейчас ${amount(actual)}, цель ${amount(target)}.`;
}

function allocationCoverageStatusText(day: JsonRecord): string {
  const changed = `${readCount(day.changed_meals_count)} приёмов`;
  const unresolved = readList(day.unresolved_food_ids).length;
  switch (day.status) {
    case 'covered':
      return `распределено · ${changed}`;
    case 'partial':
      return `частично · ${changed}${unresolved ? `, не хватило для ${unresolved}` : ''}`;
    case 'blocked':
      return 'без изменений · не прошёл контроль КБЖУ';
    default:
      return 'без изменений · замена не требовалась';
  }
}

function recommendedAmountText(advice: JsonRecord): string {
  if (advice.recommended_add_grams) return `${allocationNumber(advice.recommended_add_grams, 0)} г`;
  if (advice.recommended_add_servings) return `${allocationNumber(advice.recommended_add_servings)} порц.`;
  if (advice.recommended_add_foods) return `${allocationNumber(advice.recommended_add_foods)} вида`;
  if (!advice.recommended_add) return '';
  return `${allocationNumber(advice.recommended_add, 0)} ${readText(advice.unit)}`.trim();
}

function windowText({ changed_days_count, from_ymd, through_ymd }: JsonRecord): string {
  const count = readCount(changed_days_count);
  const from = from_ymd ? `: ${allocationDayLabel(from_ymd)}` : '';
  const through = through_ymd ? ` — ${allocationDayLabel(through_ymd)}` : '';
  return count ? `Запас распределён на ${allocationDaysText(count)}${from}${through}.` : '';
}

function verdictOf(preview: JsonRecord) {
  const blocked = readCount(preview.blocked_days_count ?? readRecord(preview.macro_audit).outside_days_count);
  if (!blocked) {
    return { kind: 'success', text: 'Доступные продукты распределены с учётом дневных целей.' } as const;
  }
  const lead =
    preview.can_apply && preview.partial_apply
      ? 'Безопасные изменения готовы. Без изменений:'
      : 'Безопасного варианта пока нет:';
  return { kind: 'warning', text: `${lead} ${allocationDaysText(blocked)}.` } as const;
}

function closingNote({ can_apply, partial_apply, ready_patch_contracts_count }: JsonRecord): string {
  if (can_apply === true) {
    return partial_apply
      ? 'Применятся только безопасные изменения. Остальные дни сохранят текущий рацион.'
      : '';
  }
  return readCount(ready_patch_contracts_count) > 0
    ? 'Пока нет набора изменений, который можно применить без выхода за дневные цели.'
    : 'Подходящие продукты уже распределены. Менять рацион не требуется.';
}

export type PreviewLine = { label: string; text: string };

/** Everything that the sheet says about a preview. */
export function allocationTexts(preview: JsonRecord) {
  const byDay = (entries: unknown, most: number, textOf: (entry: JsonRecord) => string): PreviewLine[] =>
    readRecords(entries)
      .slice(0, most)
      .map((entry) => ({ label: allocationDayLabel(entry.ymd), text: textOf(entry) }));

  return {
    changedCount: readCount(preview.ready_patch_contracts_count),
    confirmedCount: readCount(preview.confirmed_slots_count),
    window: windowText(readRecord(preview.allocation_window)),
    days: byDay(preview.day_coverage, MAX_DAYS, allocationCoverageStatusText),
    verdict: verdictOf(preview),
    blockers: byDay(preview.macro_blockers, MAX_REASONS, allocationMacroBlockerText),
    recommendations: readRecords(preview.nutrition_recommendations ?? preview.missing_nutrition)
      .slice(0, MAX_REASONS)
      .map((advice) => ({ label: readText(advice.title) || 'Рацион', text: recommendedAmountText(advice) })),
    closingNote: closingNote(preview),
  };
}
