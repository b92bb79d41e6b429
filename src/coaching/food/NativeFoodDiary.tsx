import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatDay, type LocalDay } from '@/lib/localDay';
import { invalidateNutritionWeekLogs } from '@/lib/nutrition/weekLogs';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { FigureLine } from '@/ui/FigureLine';
import { Notice } from '@/ui/Notice';
import { Segmented } from '@/ui/Segmented';
import { space } from '@/ui/theme';
import type {
  DiaryMeal,
  FoodDiaryCommand,
  FoodDiaryDay,
  FoodDiaryItem,
} from '../clients/createNutritionEditorClient';
import { foodQueue } from '../commands/secureQueues';
import { useQueuedCommand } from '../commands/useQueuedCommand';
import { EditorAction } from '../kit/EditorAction';
import { editorStyle } from '../kit/editorStyle';
import { HeldPlace } from '../kit/HeldPlace';
import { localDay } from '../kit/monthDays';
import { coachingNutrition } from '../transport/coachingClients';
import { createDayCard } from '../kit/createDayCard';
import { foodTitle, macroLine } from './macroLine';
import { NativeFoodPicker } from './NativeFoodPicker';
import type { PickedFood } from './pickedFood';
import { useDayCard } from '../kit/useDayCard';

const MEALS: { value: DiaryMeal; label: string }[] = [
  { value: 'breakfast', label: 'Завтрак' },
  { value: 'lunch', label: 'Обед' },
  { value: 'dinner', label: 'Ужин' },
  { value: 'snack', label: 'Перекус' },
];

interface FoodDiaryProps {
  /** The signed-in member, whose diary it is. */
  owner: string;
  day: LocalDay;
  /** After each confirmed change. */
  onChanged: () => void;
}

/** What the member has eaten on a day and still means to, by meals. Give it a key of owner and day. */
export function NativeFoodDiary({ owner, day, onChanged }: FoodDiaryProps) {
  const [card] = useState(() =>
    createDayCard(
      () => coachingNutrition.day(day),
      () => 'Не удалось загрузить дневник.',
    ),
  );
  const diary = useDayCard(card);
  const { pending, ready, busy, message, submit } = useQueuedCommand(owner, foodQueue);
  const [meal, setMeal] = useState<DiaryMeal>('breakfast');
  /** A change has been made, and the next one needs the revision that it has left. */
  const [isRereading, setRereading] = useState(false);

  const { value } = diary;
  const news = diary.message || message;
  const isFuture = day > localDay();
  const isWaiting = !ready || busy || isRereading || pending !== null;
  const isLocked = isWaiting || isFuture || !value?.can_edit;
  const entries = value?.items.filter((item) => item.meal === meal);

  async function change(command: FoodDiaryCommand): Promise<boolean> {
    const sent = await submit(command);
    // Whatever the answer, the day's log may have changed.
    invalidateNutritionWeekLogs(owner, command.day);
    if (!sent) return false;
    setRereading(true);
    await card.load();
    setRereading(false);
    onChanged();
    return true;
  }

  const changeOf = ({ revision }: FoodDiaryDay) => ({
    request_id: crypto.randomUuid(),
    day,
    base_revision: revision,
  });

  async function add({ id, name, per100 }: PickedFood, grams: number, isOwn: boolean): Promise<boolean> {
    if (!value || isLocked) return false;
    const added = { ...changeOf(value), action: 'add', meal, grams } as const;
    return change(isOwn ? { ...added, name, per100_override: per100 } : { ...added, food_id: id });
  }

  return (
    <View style={editorStyle.section}>
      <View style={styles.head}>
        <AppText variant="subheading" role="heading" aria-level={3} style={styles.title}>
          Приёмы пищи
        </AppText>
        <Button
          compact
          variant="quiet"
          label="Обновить дневник"
          disabled={busy}
          onPress={() => void card.load()}
          style={styles.action}
        />
      </View>
      {!!news && (
        <AppText variant="small" tone="soft" aria-live="polite">
          {news}
        </AppText>
      )}
      {pending && (
        <Notice
          kind="warning"
          text={`Незавершённое сохранение за ${formatDay(pending.day as LocalDay)}`}
          action={{ label: 'Проверить сохранение', busy, onPress: () => void change(pending) }}
        />
      )}
      <Segmented tabs label="Приём пищи" options={MEALS} selected={meal} onPress={setMeal} />
      <HeldPlace isEmpty={!entries && !news}>
        {entries?.length === 0 && <AppText tone="muted">Пока нет записей.</AppText>}
        {value && entries && entries.length > 0 && (
          <Card>
            {entries.map((item) => (
              <DiaryEntry
                key={item.id}
                item={item}
                disabled={isLocked}
                onRemove={() => void change({ ...changeOf(value), action: 'remove', meal, item_id: item.id })}
              />
            ))}
          </Card>
        )}
        {value && entries?.some(isOpenEntry) && (
          <EditorAction
            variant="success"
            label="Съел — подтвердить приём пищи"
            disabled={isLocked}
            onPress={() => void change({ ...changeOf(value), action: 'confirm', meal })}
          />
        )}
        {value?.can_edit === false && (
          <AppText tone="muted">
            Для добавления и отметки еды нужен активный доступ к редактору питания.
          </AppText>
        )}
      </HeldPlace>
      {isFuture ? (
        <AppText tone="muted">Еду можно отмечать за сегодня и прошедшие дни.</AppText>
      ) : (
        <NativeFoodPicker disabled={isWaiting} canAdd={value?.can_edit === true} onAdd={add} />
      )}
    </View>
  );
}

/** The member's own, and not eaten yet: the plan's food is changed in the plan. */
const isOpenEntry = ({ confirmed, scope }: FoodDiaryItem) => !confirmed && scope === 'ration_builder';

interface DiaryEntryProps {
  item: FoodDiaryItem;
  disabled: boolean;
  onRemove: () => void;
}

function DiaryEntry({ item, disabled, onRemove }: DiaryEntryProps) {
  return (
    <View style={styles.head}>
      <View style={styles.title}>
        <AppText variant="bodyStrong">{foodTitle(item)}</AppText>
        <FigureLine>{macroLine(item.macros)}</FigureLine>
        <AppText variant="meta" tone={item.confirmed ? 'success' : 'muted'}>
          {item.confirmed ? 'Съедено' : 'Запланировано'}
        </AppText>
      </View>
      {isOpenEntry(item) && (
        <Button
          compact
          variant="quiet"
          label="Убрать"
          aria-label={`Убрать: ${item.name}`}
          disabled={disabled}
          onPress={onRemove}
          style={styles.action}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.sm },
  title: { flexGrow: 1, flexShrink: 1, flexBasis: 160 },
  action: { alignSelf: 'center', paddingHorizontal: 0 },
});
