import { normalizeOzonCityQuery } from './normalizeOzonCityQuery';
import type { OzonCitySuggestion } from './ozonCitySuggestion';

/** Which of the suggested towns a typed name means. "pending": the suggestions belong to another text. */
export type OzonCityResolution =
  | { reason: 'selected'; candidate: OzonCitySuggestion }
  | { reason: 'invalid' | 'pending' | 'multiple' | 'not_found'; candidate?: undefined };

export const isExactOzonCityName = ({ name }: { name: string }, typed: string) =>
  normalizeOzonCityQuery(name) === normalizeOzonCityQuery(typed);

export function resolveOzonCityCandidate(
  suggestions: readonly OzonCitySuggestion[],
  typed: string,
  resolvedQuery: string,
): OzonCityResolution {
  const name = normalizeOzonCityQuery(typed);
  if (name.length < 2) return { reason: 'invalid' };
  if (normalizeOzonCityQuery(resolvedQuery) !== name) return { reason: 'pending' };
  const exact = suggestions.filter((city) => isExactOzonCityName(city, name));
  const [candidate, ...others] = exact.length > 0 ? exact : suggestions;
  if (!candidate) return { reason: 'not_found' };
  return others.length === 0 ? { reason: 'selected', candidate } : { reason: 'multiple' };
}
