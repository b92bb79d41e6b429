/*
 * Assembles the texts of a day's reading, for today through `narrativeOf` and for the archive
 * through `archiveItem`. Both build on `blocksOf`, which combines the kind of the day, its
 * findings and its comparison with earlier days. They differ in the evidence trail of the deep
 * reading and in the fields they add around the shared blocks. Everything is derived from the
 * arguments on each call and nothing is stored. The earlier days have to be chosen by the caller.
 */
import { formatDayAndMonth } from '@/lib/localDay';
import { differences, similarDays } from './comparison';
import { kindOf, OWN_VERSIONS, type DayKind } from './dayKinds';
import { findingsOf, isHelp, isTrouble, troublesFirst, type Finding } from './findings';
import type { ReviewedDay } from './reviews';
import { voiceProfile } from './voice';

const CONFIDENCE = {
  high: { label: 'Данных достаточно', word: 'высокая' },
  medium: { label: 'Видно главное', word: 'средняя' },
  low: { label: 'Данных мало', word: 'низкая' },
};

function confidenceLevel({ answers, evidence: { nutrition } }: ReviewedDay): keyof typeof CONFIDENCE {
  // A poor food log settles it: even a mark of 5 for logging can't lift the level.
  if (nutrition.map_accuracy === 'low') return 'low';
  // "high" takes both a complete log and the member's own mark of 4 or more. A complete log with a
  // mark of 3 stays "medium".
  return nutrition.map_accuracy === 'high' && answers.nutrition_logged_1_5 >= 4 ? 'high' : 'medium';
}

function dataConfidence(day: ReviewedDay) {
  const level = confidenceLevel(day);
  return {
    level,
    label: CONFIDENCE[level].label,
    guidance: level === 'high' ? undefined : 'Отмечай еду в течение дня: вывод станет точнее.',
    confirmed_meals_count: day.evidence.nutrition.confirmed_meals_count,
    logging_quality_1_5: day.answers.nutrition_logged_1_5,
    missing_meals_count: day.missingMeals.length,
  };
}

const noteOf = ({ title, body }: Finding) => ({ title, body });

/** The outcome of a day is how it felt in the evening. */
function resolution({ answers: { energy_1_5: energy, day_control_1_5: control } }: ReviewedDay): string {
  return `К вечеру энергия ${energy} из 5, контроль дня ${control} из 5.`;
}

/**
 * The trail comes in ready made, because its form depends on where the reading is shown. The layer
 * on what to try is always there, while those on help and hindrance appear only if they have
 * findings.
 */
function deepReading(day: ReviewedDay, kind: DayKind, findings: Finding[], trail: object[]) {
  const helped = findings.filter(isHelp);
  const hindered = findings.filter(isTrouble);
  // Called with non-empty lists only; an empty one would leave a lone full stop.
  const titlesOf = (some: Finding[]) => `${some.map(({ title }) => title).join('. ')}.`;
  const { comment } = day.answers;
  return {
    headline: kind.reason,
    confidence_label: CONFIDENCE[confidenceLevel(day)].word,
    evidence_trail: trail,
    nuance: comment ? [{ tone: 'personal', title: 'Твой комментарий', body: comment }] : undefined,
    layers: [
      ...(hindered.length > 0 ? [{ tone: 'hot', title: 'Что мешало', body: titlesOf(hindered) }] : []),
      ...(helped.length > 0 ? [{ tone: 'good', title: 'Что помогало', body: titlesOf(helped) }] : []),
      { tone: 'personal', title: 'Что проверить', body: `${kind.leverage}. Попробуй это в похожий день.` },
    ],
  };
}

/** Today the evidence is labelled by where it comes from, in the archive by how sure it is. */
function archiveTrail(
  kind: DayKind,
  findings: Finding[],
  similar: ReturnType<typeof similarDays>,
  day: ReviewedDay,
) {
  // The first trouble if there is one, otherwise the first thing that helped.
  const [fact] = troublesFirst(findings);
  // `similarDays` sorts by percentage, so the first entry is the closest; with no similar day it
  // is undefined and the pattern step is left out.
  const [closest] = similar;
  return [
    ...(fact ? [{ kind: 'fact', ...noteOf(fact) }] : []),
    ...(closest
      ? [
          {
            kind: 'pattern',
            title: 'Такое уже было',
            body: `${formatDayAndMonth(closest.other.day)}: ${kindOf(closest.other).title.toLowerCase()}.`,
          },
        ]
      : []),
    { kind: 'hypothesis', title: kind.driver, body: 'Это версия. Её проверяют похожие дни.' },
    ...(day.missingMeals.length > 0
      ? [{ kind: 'boundary', title: 'Чего не видно', body: `${day.missingMeals.join(', ')}: записей нет.` }]
      : []),
  ];
}

function blocksOf(day: ReviewedDay, earlier: ReviewedDay[], place: 'today' | 'archive') {
  // Kind and findings are separate views of the same day: the kind names one leading subject, the
  // findings list all that apply.
  const kind = kindOf(day);
  const findings = findingsOf(day);
  const troubles = findings.filter(isTrouble);
  const similar = similarDays(day, earlier);
  // Here `kind` holds the source of a finding, such as "nutrition". In the archive trail the same
  // field holds "fact", "pattern", "hypothesis" or "boundary".
  const todayTrail = findings.map((finding) => ({ kind: finding.source, ...noteOf(finding) }));
  // Both are defined, as a day has at least three findings. On a day without troubles they are
  // simply the first two that helped.
  const [first, second] = troublesFirst(findings).map(({ title, body }) => `${title}. ${body}`);
  // The steps of the causal map are picked by importance and then put back into the order of the
  // day. If only hunger is a trouble, the pick is hunger, sleep, meals and perhaps one more, and
  // hunger ends up last again. Sorting by `indexOf` works because `troublesFirst` passes on the
  // same objects, and `slice` makes the copy that `sort` may reorder.
  return {
    chaos_chain: troubles.map(({ title, body }) => `${title}. ${body}`),
    personal_features: differences(day, earlier).map(({ title, body }) => `${title}. ${body}`),
    similar_days: similar.map(({ other, percent, equal }) => ({
      ymd: other.day,
      day_type: kindOf(other).title,
      similarity_score: percent,
      similarity_reason: `Совпали оценки: ${equal.join(', ')}.`,
    })),
    behavior_signature: {
      title: kind.title,
      driver: `${kind.driver}.`,
      risk: `${kind.risk}.`,
      leverage: `${kind.leverage}.`,
    },
    story_arc: {
      setup: first,
      turn: second,
      resolution: resolution(day),
      hidden_cost: kind.hiddenCost,
    },
    causal_map: {
      headline: kind.headline,
      steps: troublesFirst(findings)
        .slice(0, 4)
        .sort((a, b) => findings.indexOf(a) - findings.indexOf(b))
        .map(({ id, label, tone, title, body }) => ({ id, label, tone, title, body })),
      pivot: { title: 'Ключевой факт', body: `${kind.driver}.` },
      next: { title: 'Следующий ход', body: `${kind.leverage}.` },
    },
    deep_reading: deepReading(
      day,
      kind,
      findings,
      place === 'today' ? todayTrail : archiveTrail(kind, findings, similar, day),
    ),
  };
}

function ownVersionFrame({ answers: { self_hypothesis: own } }: ReviewedDay, { version }: DayKind) {
  // A member who gave no explanation gets no frame, which differs from having chosen "unsure".
  if (!own) return undefined;
  // "unsure" is tested before equality. The kinds `unseen` and `steady` carry that version too,
  // and would otherwise report a match between two sides that both have no explanation.
  const relation = own === 'unsure' ? 'unsure' : own === version ? 'match' : 'differs';
  const bodies = {
    unsure: 'Версии пока нет, и это нормально: сравни с выводом карты.',
    match: 'Твоя версия совпала с тем, что видно в записях.',
    differs: 'Записи указывают на другое. Сравни обе версии в следующий похожий день.',
  };
  // When the card itself has no cause, its label says so instead of repeating the wording meant
  // for an unsure member.
  return {
    relation,
    user_label: OWN_VERSIONS[own],
    card_label: version === 'unsure' ? 'Явной причины не видно' : OWN_VERSIONS[version],
    body: bodies[relation],
  };
}

/** The reading of today. It follows from the day's facts and answers, and from the days before. */
export function narrativeOf(day: ReviewedDay, earlier: ReviewedDay[]) {
  const kind = kindOf(day);
  const { confirmed_meals_count: eaten } = day.evidence.nutrition;
  // The cards on why show three findings, troubles first, so on a day with three or more troubles
  // nothing that helped is among them. The days to remember are the two closest of the up to three
  // similar ones.
  return {
    ...blocksOf(day, earlier, 'today'),
    headline: kind.headline,
    reason: kind.reason,
    advice: kind.advice,
    why_cards: troublesFirst(findingsOf(day)).slice(0, 3).map(noteOf),
    data_confidence: dataConfidence(day),
    precision_line: `Приёмов пищи отмечено: ${eaten}, пропущено: ${day.missingMeals.length}.`,
    self_hypothesis_frame: ownVersionFrame(day, kind),
    remember_days: similarDays(day, earlier)
      .slice(0, 2)
      .map(({ other }) => ({
        ymd: other.day,
        title: kindOf(other).title,
        body: `Голод ${other.answers.hunger_1_5} из 5. Что помогает: ${kindOf(other).leverage.toLowerCase()}.`,
      })),
    tactical_notes: kind.notes,
    voice_profile: voiceProfile([day, ...earlier]),
  };
}

/**
 * `earlier` should hold the days before this item, not before today, or an old day would be
 * compared with what came after it.
 */
export function archiveItem(day: ReviewedDay, earlier: ReviewedDay[]) {
  const kind = kindOf(day);
  const { nutrition, movement, training } = day.evidence;
  // Picked by name so that just the six marks go into `answer_metrics`; the comment, the steps and
  // the member's own explanation stay out of it. A new scale has to be added here by hand.
  const { sleep_1_5, mood_1_5, energy_1_5, hunger_1_5, nutrition_logged_1_5, day_control_1_5 } = day.answers;
  // Confidence and differences are worked out by the same functions as for today, so a day keeps
  // its wording in the archive as long as its facts, answers and earlier days are the same.
  return {
    ...blocksOf(day, earlier, 'archive'),
    ymd: day.day,
    day_type: kind.title,
    headline: kind.headline,
    reason: kind.reason,
    advice: kind.advice,
    macros: nutrition.macros,
    movement: { steps: movement.steps },
    training: { completed: training.completed },
    answer_metrics: { sleep_1_5, mood_1_5, energy_1_5, hunger_1_5, nutrition_logged_1_5, day_control_1_5 },
    map_accuracy: nutrition.map_accuracy,
    data_confidence: dataConfidence(day),
    fast_carb_examples: nutrition.fast_carb_examples,
    missing_meal_slots: day.missingMeals,
    archive_highlights: differences(day, earlier).slice(0, 3),
    review_feedback: day.feedback,
  };
}
