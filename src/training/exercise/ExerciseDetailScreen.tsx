import { useNavigation } from 'expo-router';
import { useMemo, useRef, useSyncExternalStore } from 'react';
import { type LayoutChangeEvent, type ScrollView, View } from 'react-native';
import { createResource } from '@/lib/resource';
import { alerts } from '@/platform/alerts';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { goBack } from '@/ui/goBack';
import { Notice } from '@/ui/Notice';
import { RefreshFailure } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { space } from '@/ui/theme';
import { useReducedMotion } from '@/ui/useReducedMotion';
import { useResource } from '@/ui/useResource';
import { getTrainingExerciseInsight } from '../insightsClient';
import { field, joinParts } from '../workout/fields';
import { itemReplacedFromText, itemReplacementPatchId, prescriptionLine } from '../workout/items';
import { CandidateCard } from './CandidateCard';
import { shownCandidates } from './candidates';
import { createSubstitutions } from './createSubstitutions';
import { readExerciseDetail } from './exerciseDetail';
import { exerciseNotes } from './exerciseNotes';
import { NoteSections, Section } from './NoteSections';

export function ExerciseDetailScreen({ data }: { data: string }) {
  const navigation = useNavigation();
  const detail = useMemo(() => readExerciseDetail(data), [data]);
  const insights = useMemo(
    () =>
      createResource(({ signal }) => getTrainingExerciseInsight(detail.exerciseId, detail.context, signal)),
    [detail],
  );
  const substitutions = useMemo(
    // The answer may come when the member has gone back already; «Ок» must not close the day as well.
    () => createSubstitutions(detail, () => navigation.isFocused() && goBack('/plan')),
    [detail, navigation],
  );
  const { state, reload } = useResource(insights);
  const work = useSyncExternalStore(substitutions.subscribe, substitutions.get);

  const insight = state.kind === 'ready' ? state.value : null;
  const candidates = shownCandidates(insight?.candidates ?? [], detail);
  const former = itemReplacedFromText(detail.item);

  const scroller = useRef<ScrollView>(null);
  const hasLed = useRef(false);
  const animated = !useReducedMotion();

  function leadToSubstitutions({ nativeEvent }: LayoutChangeEvent) {
    if (!detail.leadsToSubstitutions || hasLed.current) return;
    hasLed.current = true;
    scroller.current?.scrollTo({ y: nativeEvent.layout.y - space.sm, animated });
  }

  return (
    <Screen
      title="Упражнение"
      subtitle={joinParts(field(detail.workout, 'title') || 'Тренировка', detail.title)}
      onBack={() => goBack('/plan')}
      headerGoesBack
      scrollRef={scroller}
    >
      <Card variant="instrument">
        <AppText variant="eyebrow" tone="accent">
          Разбор движения
        </AppText>
        <AppText variant="heading">{detail.title}</AppText>
        <AppText tone="soft">
          {prescriptionLine(detail.item, '-') || 'Выполняй спокойно, с контролем техники.'}
        </AppText>
        {work?.refreshingPlan && <Notice kind="busy" text="Обновляю план после изменения" />}
        {!!itemReplacementPatchId(detail.item) && (
          <Notice
            icon="swap-horizontal"
            title="Замена применена"
            text={
              former
                ? `Было: ${former}. Сейчас план использует это упражнение.`
                : 'План использует это упражнение через backend patch.'
            }
            action={{
              label: 'Отменить',
              busy: work?.kind === 'cancel',
              onPress: substitutions.deleteAppliedPatch,
            }}
          />
        )}
        {state.kind === 'loading' && !!detail.exerciseId && (
          <Notice kind="busy" text="Уточняю разбор по каталогу" />
        )}
        {state.kind === 'failed' && (
          <RefreshFailure text="Показан общий разбор. Варианты замены не загрузились." onRetry={reload} />
        )}
      </Card>
      <NoteSections notes={exerciseNotes(detail, insight)} />
      {candidates.length > 0 && (
        <View onLayout={leadToSubstitutions}>
          <Section icon="swap-horizontal" title="Возможные замены" />
        </View>
      )}
      {candidates.map((candidate, at) => (
        <CandidateCard
          key={at}
          candidate={candidate}
          detail={detail}
          substitutions={substitutions}
          work={work}
        />
      ))}
      <Button
        variant="quiet"
        label="Подобрать замену"
        busy={state.kind === 'loading' && !!detail.exerciseId}
        onPress={state.kind === 'failed' ? reload : () => explainSubstitutions(candidates.length > 0)}
      />
    </Screen>
  );
}

function explainSubstitutions(areShown: boolean) {
  alerts.show(
    'Замена упражнения',
    areShown
      ? 'Возможные замены уже показаны выше. Нажми на вариант, чтобы открыть такой же разбор упражнения.'
      : 'Для этого упражнения пока нет безопасных кандидатов замены. Следующим слоем подключим более широкий подбор под оборудование, цель недели и усталость.',
  );
}
