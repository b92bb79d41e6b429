/**
 * The first matching fragment wins; 'Похудение' gives 'cut', unknown words 'maintenance'.
 */
export function goalToBackend(goal: string): 'recomp' | 'cut' | 'gain' | 'maintenance' {
  if (/recomp|рекомп/i.test(goal)) return 'recomp';
  if (/cut|пох|суш/i.test(goal)) return 'cut';
  return /gain|мас|набор/i.test(goal) ? 'gain' : 'maintenance';
}
