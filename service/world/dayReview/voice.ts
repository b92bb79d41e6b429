import { plural } from '@/lib/plural';
import type { Accuracy, Feedback, MissReason, Tone } from './ratings';
import type { ReviewedDay } from './reviews';

const DIRECTIVES: Record<MissReason, { title: string; claim_rule: string }> = {
  wrong_cause: {
    title: 'Ищем другую причину',
    claim_rule: 'В похожий день сначала проверяется другое объяснение.',
  },
  too_confident: {
    title: 'Меньше уверенности',
    claim_rule: 'Вывод остаётся предположением, пока он не повторился.',
  },
  missing_context: {
    title: 'Больше внимания к обстоятельствам',
    claim_rule: 'Комментарий к дню важнее похожих цифр.',
  },
  data_gap: {
    title: 'Без догадок',
    claim_rule: 'Если записей мало, разбор скажет об этом прямо.',
  },
  tone_miss: {
    title: 'Другой тон',
    claim_rule: 'Сначала факты, потом совет. Без оценок тебя самого.',
  },
};

const TONES: Record<Tone, [label: string, body: string]> = {
  softer: ['мягче', 'Тебе подходит мягкий тон.'],
  harder: ['жёстче', 'Тебе подходит прямой разговор.'],
  sport: ['спорт', 'Тебе ближе язык режима и результата.'],
  calm: ['спокойнее', 'Тебе подходит ровный тон.'],
};

const ACCURACIES: Record<Accuracy, string> = { hit: 'попал', partial: 'попал частично', miss: 'не попал' };

function traitsOf(ratings: Feedback[]) {
  const tone = ratings.find((rating) => rating.tone)?.tone;
  const reason = ratings.find((rating) => rating.reason_code);
  const [latest] = ratings.flatMap((rating) => rating.accuracy ?? []);
  const hits = ratings.filter(({ accuracy }) => accuracy === 'hit').length;
  const rated = ratings.filter(({ accuracy }) => accuracy).length;
  return [
    ...(reason?.reason_code
      ? [
          {
            id: `miss_reason_${reason.reason_code}`,
            label: 'промах',
            tone: 'warn',
            title: reason.reason_label,
            body: DIRECTIVES[reason.reason_code].claim_rule,
          },
        ]
      : []),
    ...(tone
      ? [{ id: 'tone', label: 'тон', tone: 'personal', title: TONES[tone][0], body: TONES[tone][1] }]
      : []),
    ...(latest
      ? [
          {
            id: 'accuracy',
            label: 'точность',
            tone: hits * 2 >= rated ? 'good' : 'warn',
            title: `${hits} из ${rated}`,
            body: `Последний отмеченный разбор ${ACCURACIES[latest]}.`,
          },
        ]
      : []),
  ];
}

/** What the member's ratings say about how to talk to them; `days` come newest first. */
export function voiceProfile(days: ReviewedDay[]) {
  const ratings = days.flatMap(({ feedback }) => feedback ?? []);
  if (ratings.length === 0) return undefined;
  const latest = ratings.find(({ accuracy }) => accuracy);
  const reason = latest?.reason_code;
  const count = `${ratings.length} ${plural(ratings.length, 'твою оценку', 'твои оценки', 'твоих оценок')}`;
  return {
    headline: `Карта помнит ${count}.`,
    total_feedback: ratings.length,
    next_prompt: 'Отмечай и удачные разборы: так видно, что тебе подходит.',
    traits: traitsOf(ratings),
    calibration_directive: reason && {
      active: true,
      tone: 'warn',
      reason_label: latest.reason_label,
      ...DIRECTIVES[reason],
    },
  };
}
