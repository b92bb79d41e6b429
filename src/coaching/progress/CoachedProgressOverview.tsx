import { FigureTile } from '@/progress/panels/FigureTile';
import { roundTo } from '@/lib/numbers';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { useProgressPanels } from '@/ui/ProgressWorkspace';
import { Tiles } from '@/ui/Tiles';
import type { MeasurementEntry, WardProgressDetail } from '../clients/records/wardProgress';
import { EditorAction } from '../kit/EditorAction';

const TILES = [
  { field: 'weight_kg', label: 'Вес', unit: 'кг' },
  { field: 'waist_cm', label: 'Талия', unit: 'см' },
] as const;

type TileField = (typeof TILES)[number]['field'];

interface CoachedProgressOverviewProps {
  data: WardProgressDetail;
  /** The member looks at their own, and reports to their trainer. */
  self: boolean;
}

/** What has changed since the first measurement, and the way to the workspace's panels. */
export function CoachedProgressOverview({ data, self }: CoachedProgressOverviewProps) {
  const { open } = useProgressPanels();
  return (
    <>
      {self && (
        <Card variant="hero">
          <AppText variant="eyebrow" tone="accentSoft">
            ПОД НАБЛЮДЕНИЕМ ТРЕНЕРА
          </AppText>
          <AppText variant="heading" role="heading" aria-level={3}>
            Ваши изменения
          </AppText>
          <AppText variant="small" tone="soft">
            Замеры, отчёты и выполненные упражнения. Нагрузку и цели назначает тренер.
          </AppText>
        </Card>
      )}
      <Tiles>
        {TILES.map(({ field, label, unit }) => {
          const points = seriesOf(data.items, field);
          return (
            <FigureTile
              key={field}
              label={label}
              value={`${points.at(-1)?.value ?? '—'} ${unit}`}
              points={points}
              hint={changeText(points.map(({ value }) => value))}
              onPress={() => open('body')}
            />
          );
        })}
      </Tiles>
      {self && (
        <EditorAction
          variant="primary"
          label="Недельный отчёт · фото и замеры ↗"
          onPress={() => open('report')}
        />
      )}
      <EditorAction label="Карта замеров и история ↗" onPress={() => open('body')} />
      <EditorAction label="Отчёты и выполненные упражнения ↗" onPress={() => open('week')} />
    </>
  );
}

/** Oldest first; of one day, too, the service sends the newest first. */
const seriesOf = (items: readonly MeasurementEntry[], field: TileField) =>
  items
    .flatMap(({ date, [field]: value }) => (value === null ? [] : [{ date, value }]))
    .reverse()
    .sort((a, b) => (a.date < b.date ? -1 : Number(a.date > b.date)));

function changeText(values: readonly number[]): string {
  const [first, ...later] = values;
  const last = later.at(-1);
  if (first === undefined || last === undefined) return 'Добавьте первый и следующий замер';
  const change = roundTo(last - first, 1);
  return `${change > 0 ? '+' : ''}${change.toFixed(1)} с первого замера`;
}
