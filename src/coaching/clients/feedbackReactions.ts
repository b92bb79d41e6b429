/** What a trainer can say of a ward's day with one tap, in the order shown. */
export const feedbackReactions = [
  { code: 'well_done', emoji: '👍', label: 'Отлично' },
  { code: 'strong', emoji: '💪', label: 'Сильно' },
  { code: 'support', emoji: '🤝', label: 'Поддерживаю' },
  { code: 'discuss', emoji: '💬', label: 'Обсудим' },
  { code: 'celebrate', emoji: '🔥', label: 'Так держать' },
] as const;

/** Empty for none. */
export type FeedbackReaction = (typeof feedbackReactions)[number]['code'] | '';
