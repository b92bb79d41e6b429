import { AppText } from '@/ui/AppText';

/** The trainers' table of places. It stands in a sheet, and starts afresh with each opening. */
export function LeadersPanel({ owner }: { owner: string }) {
  return <AppText key={owner}>Лидеры участия</AppText>;
}
