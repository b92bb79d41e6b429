import { readLenientNumber, readRecord, readRecords, readText } from '@/lib/read';

/** Of a running quota. `percent` is what is left of it; the unit is "kcal", "g", "kg" or another word. */
export type SupplyQuotaBar = ReturnType<typeof readQuotaBars>[number];

export const readQuotaBars = (value: unknown) =>
  readRecords(value).map(({ code, title, unit, percent, remain, used, total }) => ({
    code: readText(code),
    title: readText(title),
    unit: readText(unit),
    percent: readLenientNumber(percent) ?? 0,
    remain: readLenientNumber(remain) ?? 0,
    used: readLenientNumber(used) ?? 0,
    total: readLenientNumber(total) ?? 0,
  }));

/** The most that the member's profile allows, while no quota is running. */
export function readProfilePreview(value: unknown) {
  const { label, metrics } = readRecord(value);
  return {
    label: readText(label),
    metrics: readRecords(metrics).map((metric) => ({
      id: readText(metric.id),
      title: readText(metric.title),
      remain_g: readLenientNumber(metric.remain_g) ?? 0,
      total_g: readLenientNumber(metric.total_g) ?? 0,
      /** Worded by the service, with their units. */
      display_remain: readText(metric.display_remain),
      display_used: readText(metric.display_used),
      display_total: readText(metric.display_total),
    })),
  };
}
