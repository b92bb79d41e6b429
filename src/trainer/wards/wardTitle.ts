import type { WardRosterCard } from '@/coaching/clients/records/wardDay';
import { wardIcons } from '@/coaching/kit/wardIcons';

export const wardName = ({ alias, full_name }: WardRosterCard) => alias || full_name || 'Подопечный';

export const wardTitle = (card: WardRosterCard) => `${wardIcons.get(card.icon) ?? '🙂'} ${wardName(card)}`;
