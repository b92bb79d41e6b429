import { localToday } from '../localDay';

/**
 * The service's evening may still be yesterday's, far in the east for hours. Its answers name no day and would land
 * there, so for today it counts as closed and empty.
 */
export const eveningOfToday = <Card extends { ymd?: unknown }>(card: Card): Card =>
  card.ymd === localToday() ? card : { ...card, unlocked: false, existing_review: null };
