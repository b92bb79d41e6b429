/** How much of the day the diary shows. A word that this app does not know is shown as the service sent it. */
export function mapAccuracyText(code: string): string {
  if (/high|full|strong/i.test(code)) return 'данных достаточно';
  if (/medium|partial/i.test(code)) return 'видно главное';
  if (/low|sparse/i.test(code)) return 'данных мало';
  return code || 'точность скрыта';
}
