import { useRef } from 'react';
import type { ScrollView } from 'react-native';
import type { Address } from '@/lib/addressValues';
import type { ActivityDayRouteParams } from '@/lib/plan/planRouteParams';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { goBack } from '@/ui/goBack';
import { Loading } from '@/ui/Loading';
import { Screen } from '@/ui/Screen';
import { useReducedMotion } from '@/ui/useReducedMotion';
import { joinParts } from '../workout/fields';
import { workoutSubtitle } from '../workout/workoutTexts';
import { activityDayOf, type DayRoute, readDayRoute } from './activityDay';
import { DayFigures } from './DayFigures';
import { StrategyCard } from './StrategyCard';
import { useDayPlan } from './useDayPlan';
import { WorkoutList } from './WorkoutList';

export function ActivityDayScreen({ address }: { address: Address<ActivityDayRouteParams> }) {
  const route = readDayRoute(address);
  // A link may give the open screen another day, which must not inherit drafts and timer.
  return <Day key={[route.userId, route.ymd, route.dayIndex].join()} route={route} />;
}

function Day({ route }: { route: DayRoute }) {
  const { plan, loading } = useDayPlan(route);
  const scroller = useRef<ScrollView>(null);
  const animated = !useReducedMotion();
  const day = activityDayOf(route, plan);
  const date = joinParts(`День ${route.dayIndex ?? ''}`.trim(), route.ymd.slice(5));

  return (
    <Screen
      title="Активность"
      subtitle={`${date}\n${workoutSubtitle(day?.workout ?? {}, day?.items ?? [])}`}
      onBack={() => goBack('/plan')}
      headerGoesBack
      scrollRef={scroller}
    >
      {loading && <Loading text="Собираю активность дня из плана" />}
      {!loading && !day && <DayNotFound />}
      {!loading && day && (
        <>
          <StrategyCard day={day} />
          <DayFigures day={day} />
          <WorkoutList day={day} scrollTo={(y) => scroller.current?.scrollTo({ y, animated })} />
        </>
      )}
    </Screen>
  );
}

function DayNotFound() {
  return (
    <Card>
      <AppText variant="eyebrow" tone="accent">
        Разбор активности
      </AppText>
      <AppText variant="subheading">День пока не найден в сохранённом плане</AppText>
      <AppText variant="small" tone="muted">
        Вернись на план и обнови неделю. После этого здесь появятся тренировка, ходьба, техника, замены и
        отметка выполнения.
      </AppText>
    </Card>
  );
}
