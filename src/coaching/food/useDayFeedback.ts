import { useState } from 'react';
import { coachingFeedback } from '../transport/coachingClients';
import { createDayEdit } from '../kit/createDayEdit';
import { feedbackDelivery } from './feedbackDelivery';
import { useDayEdit } from '../kit/useDayCard';

/** What was said of the day, and the word on it that waits for an answer. */
export function useDayFeedback(owner: string, ward: string, day: string) {
  const [feedback] = useState(() =>
    createDayEdit({
      owner,
      slot: feedbackDelivery,
      scope: [ward, day],
      read: () => coachingFeedback.read(ward, day),
      wordFailure: () => 'Обратная связь недоступна. Проверьте доступ и повторите.',
    }),
  );
  return { ...useDayEdit(feedback), load: feedback.card.load, save: feedback.save };
}
