/*
 * Memoises `resolveNutritionTargets` for a component, so that targets are worked out anew only
 * when an input changes identity.
 */
import { useMemo } from 'react';
import { type NutritionTargets, resolveNutritionTargets } from '@/lib/nutrition/targets';

export function useTodayTargets(profile: unknown, plan: unknown, ymd: string): NutritionTargets {
  // A missing profile becomes `{}`, so there is a result even then; body fat is left undefined.
  return useMemo(() => resolveNutritionTargets(profile ?? {}, plan, undefined, ymd), [profile, plan, ymd]);
}

/** Null until there is a profile. */
export function usePlanTargets(
  profile: unknown,
  plan: unknown,
  bodyFatPercent: unknown,
  ymd?: string | null,
): NutritionTargets | null {
  return useMemo(
    () => (profile ? resolveNutritionTargets(profile, plan, bodyFatPercent, ymd) : null),
    [profile, plan, bodyFatPercent, ymd],
  );
}
