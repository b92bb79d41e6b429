/*
 * Edits the strength goal through controlled fields: what is typed lives with the parent, and each
 * press or keystroke goes out through onChange as a partial form. With the goal switched off, only
 * the switch and a notice with a second way to turn it on are shown. Switched on, it runs from the
 * exercise through the present level to the target, and LevelFields draws both levels from the
 * same bundle of props. ServiceReading puts the known levels beside the manual fields without
 * writing them into the form.
 */
import { Keyboard, View } from 'react-native';
import type { StrengthResolvedState } from '@/lib/strength/strengthResolvedState';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Notice } from '@/ui/Notice';
import { Segmented } from '@/ui/Segmented';
import { useFieldChain } from '@/ui/useFieldChain';
import { getLoadInputLabel, getLoadPlaceholder } from '../loads';
import { looks } from '../looks';
import { ExerciseChips } from './ExerciseChips';
import type { GoalForm } from './goalForm';
import { getResolvedSourceTitle, type Standing } from './goalWording';
import { GOAL_FIELDS, LevelFields } from './LevelFields';

/**
 * The form keeps a boolean, so 'known' stands for knowsLevel true and 'check' for false; the
 * comparison with 'known' in onPress turns the choice back.
 */
const WAYS = [
  { value: 'known', label: 'Знаю свой уровень' },
  { value: 'check', label: 'Нужна проверка' },
];

interface GoalEditorProps {
  form: GoalForm;
  state: StrengthResolvedState | null;
  standing: Standing;
  /**
   * Gets just the changed keys, such as { knowsLevel: false }, so the parent has to merge them
   * into the form. Hiding a field sends no change for its text; fieldsOfForm is what leaves unused
   * text out of the saved goal.
   */
  onChange: (changes: Partial<GoalForm>) => void;
}

/** Its save button is pinned to the foot of the screen. */
export function GoalEditor({ form, state, standing, onChange }: GoalEditorProps) {
  // One chain serves both LevelFields, so the order of GOAL_FIELDS runs from the present level on
  // to the target. As a hook it has to stay above the branch on form.enabled and run on every
  // render.
  const field = useFieldChain(GOAL_FIELDS, Keyboard.dismiss);
  // Used in two phrases: a label "Вес" gives "Вес сейчас, кг" for today and, in lower case,
  // "Целевой вес, кг" for the target. LevelFields shows it for lifted loads only, as it has its
  // own words for an extra weight.
  const load = getLoadInputLabel(form.exerciseId);
  // Spread last into both LevelFields. It has no level, loadLabel or repsPlaceholder key, so it
  // cannot overwrite those given separately.
  const fields = { form, field, onChange, loadPlaceholder: getLoadPlaceholder(form.exerciseId) };
  return (
    <>
      <View style={looks.box}>
        <View style={looks.ends}>
          <AppText variant="bodyStrong">Силовая цель</AppText>
          <Button
            compact
            variant={form.enabled ? 'success' : 'secondary'}
            label={form.enabled ? 'Вкл' : 'Включить'}
            onPress={() => onChange({ enabled: !form.enabled })}
          />
        </View>
        <AppText variant="small" tone="muted">
          {form.enabled
            ? 'Включена: упражнение будет встроено в тренировочный план.'
            : 'Выключена: обычный план останется без силового блока.'}
        </AppText>
      </View>
      {form.enabled ? (
        <>
          <AppText variant="bodyStrong">Выбери упражнение</AppText>
          <ExerciseChips selected={form.exerciseId} onPress={(exerciseId) => onChange({ exerciseId })} />
          <AppText variant="bodyStrong">Могу сейчас</AppText>
          {state && <ServiceReading state={state} standing={standing} />}
          <Segmented
            label="Текущий уровень"
            options={WAYS}
            selected={form.knowsLevel ? 'known' : 'check'}
            onPress={(way) => onChange({ knowsLevel: way === 'known' })}
          />
          {form.knowsLevel && (
            <LevelFields level="current" loadLabel={`${load} сейчас, кг`} repsPlaceholder="5" {...fields} />
          )}
          <AppText variant="bodyStrong">Хочу достичь</AppText>
          <LevelFields
            level="goal"
            loadLabel={`Целевой ${load.toLowerCase()}, кг`}
            repsPlaceholder="10"
            {...fields}
          />
          {!form.knowsLevel && (
            <AppText variant="small" tone="muted">
              Если текущий уровень неизвестен, система сначала поставит проверку уровня и не будет гнать
              нагрузку вслепую.
            </AppText>
          )}
        </>
      ) : (
        <>
          <Notice
            title="Силовая цель выключена"
            text="Обычный тренировочный план работает без отдельного силового блока. Если включить цель, выбранное упражнение будет встроено в план, а похожие упражнения система снизит, чтобы не перегрузить одну группу."
          />
          <Button
            variant="secondary"
            label="Включить силовую цель"
            onPress={() => onChange({ enabled: true })}
          />
        </>
      )}
    </>
  );
}

/**
 * The heading and the AI mark come from the goal's resolved state, but the levels come from
 * standing, where the day's focus may have gone first. The mark needs a version that is neither
 * missing, empty nor zero.
 */
function ServiceReading({ state, standing }: { state: StrengthResolvedState; standing: Standing }) {
  // Rows without a text are dropped, so a goal with just a manual level shows one row. The labels
  // also serve as React keys and must stay different from each other.
  const levels = [
    ['Ручная настройка: ', standing.manual],
    ['Последний факт: ', standing.observed],
    ['Рекомендация: ', standing.next],
  ].filter(([, text]) => text);
  return (
    <View style={looks.box}>
      <View style={looks.ends}>
        <AppText variant="smallStrong">{getResolvedSourceTitle(state.state_source)}</AppText>
        {!!state.version && (
          <AppText variant="eyebrow" tone="accent">
            AI
          </AppText>
        )}
      </View>
      {levels.map(([label, text]) => (
        <AppText key={label} variant="small" tone="muted">
          {label}
          <AppText tone="text">{text}</AppText>
        </AppText>
      ))}
      <AppText variant="meta" tone="muted">
        Поля ниже — ручная настройка цели. Факты чек-ина учитываются системой отдельно и не перезаписывают их
        без твоего действия.
      </AppText>
    </View>
  );
}
