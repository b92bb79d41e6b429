/*
 * Shows a dish that is only suggested: its score, what it is built on, what to add and what to
 * keep apart.
 */
import type { DishCandidate } from './detailAddress';
import { Bullets, figure, FoodLine, Remark, Section, Summary } from './pieces';

export function CandidateView({ candidate }: { candidate: DishCandidate }) {
  // An empty message gives way to a standing text, and the section of matched items is left out
  // when there are none. An item whose grams are zero or missing keeps its name with a blank
  // amount. The index serves as key, as names may repeat.
  const { score, message, matchedItems, suggestions, cookSeparately } = candidate;
  return (
    <>
      <Summary
        facts={[
          ['Режим', 'Разбор'],
          ['Оценка', figure(score, '%')],
        ]}
        text={message || 'Готового рецепта пока нет, но можно собрать блюдо из подсказок.'}
      />
      <Section title="Как собрать">
        <Remark>
          Это не готовый рецепт с точным выходом блюда. Система показывает, какие продукты лучше объединить,
          что оставить отдельно и чего не хватает для нормального вкуса.
        </Remark>
      </Section>
      {matchedItems.length > 0 && (
        <Section title="Основа блюда">
          {matchedItems.map(({ name, grams }, index) => (
            <FoodLine key={index} name={name} amount={grams ? figure(grams, ' г') : ''} />
          ))}
        </Section>
      )}
      <Bullets title="Что добавить или заменить" lines={suggestions} />
      <Bullets title="Лучше отдельно" lines={cookSeparately} />
    </>
  );
}
