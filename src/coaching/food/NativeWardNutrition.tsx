/*
 * Shows one ward's nutrition for a day, with the targets and the way to change them. The card
 * object made on the first render loads the day and sends saves, and its record feeds every
 * section below. What else appears depends on whether the viewer is the ward: others see a plain
 * list of the food, the ward gets either a button or the diary. A typed draft and a command still
 * waiting for an answer are separate things, and the waiting command wins wherever both exist.
 */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { invalidateActivity } from '@/lib/coaching/activityInvalidation';
import { formatDay, type LocalDay } from '@/lib/localDay';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { FigureLine } from '@/ui/FigureLine';
import { NativeNutritionPulse } from '@/ui/NativeNutritionPulse';
import type { TargetsCommand } from '../clients/createWorkspaceClient';
import type { WardDayDetail, WardFood } from '../clients/records/wardDay';
import { useKeptForm } from '../commands/useKeptForm';
import { EditorAction } from '../kit/EditorAction';
import { editorStyle } from '../kit/editorStyle';
import { HeldPlace } from '../kit/HeldPlace';
import { localDay } from '../kit/monthDays';
import { CoachedNutritionPulse } from './CoachedNutritionPulse';
import { DayCardNews } from '../kit/DayCardNews';
import { foodTitle, macroLine } from './macroLine';
import { NativeFoodDiary } from './NativeFoodDiary';
import { TargetsEditor, type TargetsForm, targetsForm } from './TargetsEditor';
import { useDayEdit } from '../kit/useDayCard';
import { createWardNutrition } from './wardTargets';

interface WardNutritionProps {
  /** Whoever is signed in: the trainer, or the ward. */
  owner: string;
  ward: string;
  day: LocalDay;
  /** Whether the pulse may move. */
  active?: boolean;
  /** Shows the intake against what the trainer has set, and nothing else. */
  trainerTargetsOnly?: boolean;
  /** The ward's way to their food. Without it the card holds the diary. */
  onOpenNutrition?: (day: LocalDay) => void;
}

/** One ward's food of one day against the targets. Give it a key made of both. */
export function NativeWardNutrition({
  owner,
  ward,
  day,
  active,
  trainerTargetsOnly,
  onOpenNutrition,
}: WardNutritionProps) {
  // The initializer runs on the first render only, so later changes of owner, ward or day would
  // not reach this object. That is what the key is for.
  const [nutrition] = useState(() => createWardNutrition(owner, ward, day));
  // Whatever is not named here stays in news and goes to DayCardNews as it is.
  const { record: detail, pending, isBusy, ...news } = useDayEdit(nutrition);
  const isOwn = owner === ward;
  const reload = () => void nutrition.card.load();
  // Placed once: on its own while there is no record, otherwise handed to Targets, which decides
  // where it stands.
  const newsLine = <DayCardNews {...news} isEmpty={!detail} onReload={reload} />;

  // The diary has changed the day's food, so other readers of this ward's activity are told before
  // the card reloads its own figures.
  function onDiaryChanged() {
    invalidateActivity(ward, day);
    reload();
  }

  return (
    <View style={editorStyle.section}>
      <AppText variant="heading" role="heading" aria-level={2}>
        {`Питание · ${formatDay(day)}`}
      </AppText>
      <HeldPlace isEmpty={!detail && !news.message}>
        {detail && trainerTargetsOnly && (
          <CoachedNutritionPulse data={detail} owner={ward} day={day} active={active} />
        )}
        {detail && !trainerTargetsOnly && <DayPulse detail={detail} active={active} />}
        {!detail && newsLine}
        {detail && (
          <Targets
            news={newsLine}
            owner={owner}
            detail={detail}
            day={day}
            pending={pending}
            isBusy={isBusy}
            onSave={nutrition.save}
            onCheckAccess={reload}
          />
        )}
        {detail && !isOwn && <FoodOfDay food={detail.food} />}
      </HeldPlace>
      {isOwn && onOpenNutrition && (
        <EditorAction label="Открыть питание" onPress={() => onOpenNutrition(day)} />
      )}
      {isOwn && !onOpenNutrition && <NativeFoodDiary owner={owner} day={day} onChanged={onDiaryChanged} />}
    </View>
  );
}

/**
 * Without targets the pulse still gets the actual intake, and a line says that none are set.
 */
function DayPulse({ detail, active }: { detail: WardDayDetail; active?: boolean }) {
  const { actual, targets, percentages } = detail;
  return (
    <>
      <NativeNutritionPulse actual={actual} targets={targets} percentages={percentages} active={active} />
      {!targets && <AppText tone="muted">Цели питания ещё не назначены.</AppText>}
    </>
  );
}

interface TargetsProps {
  /** Stands under the button that it answers. */
  news: ReactNode;
  owner: string;
  detail: WardDayDetail;
  day: LocalDay;
  /**
   * The command whose outcome is not known yet, or null. While it is set, the editor shows its
   * figures and not the draft.
   */
  pending: TargetsCommand | null;
  isBusy: boolean;
  /**
   * True means the draft is no longer needed.
   */
  onSave: (command: TargetsCommand) => Promise<boolean>;
  onCheckAccess: () => void;
}

/** The way to the daily targets, for whoever may set them. */
function Targets({ news, owner, detail, day, pending, isBusy, onSave, onCheckAccess }: TargetsProps) {
  const { ward_id: ward, target_revision: revision, targets, access } = detail;
  const today = localDay();
  // The draft is filed under owner, ward and day, so drafts for different wards or days do not
  // mix. Its first effective day is the later of the viewed day and today: with today at
  // 2026-03-11, viewing 2026-03-09 starts at 2026-03-11, and viewing 2026-03-15 starts at
  // 2026-03-15. Plain string comparison works because the dates are written year first.
  const { form, change, forget } = useKeptForm<TargetsForm>(
    { owner, object: `targets ${ward} ${day}`, revision },
    { isOpen: false, ...targetsForm(targets, day > today ? day : today) },
  );
  const isAllowed = access.scopes.includes('food.assign');
  // A waiting command keeps the editor open even if the form was closed, so that its repeat button
  // stays within reach. Without the scope neither opens it.
  const isEditing = isAllowed && (form.isOpen || pending !== null);
  // Comes after useKeptForm because hooks must run on every render. A ward without the scope sees
  // just the news, whereas a trainer without it goes on to the disabled button and the
  // explanation.
  if (!isAllowed && owner === ward) return news;

  async function save(command: TargetsCommand) {
    // Should the service refuse what had waited, its figures are still there.
    if (pending) change(targetsForm(command, command.effective_day as LocalDay));
    // After false the draft stays, ready for another attempt.
    if (await onSave(command)) forget();
  }

  return (
    <>
      {!isEditing && news}
      <EditorAction
        label="Настроить КБЖУ"
        disabled={!isAllowed}
        onPress={() => change({ isOpen: !form.isOpen })}
      />
      {!isAllowed && (
        <>
          <AppText variant="small" tone="muted">
            Подопечный ещё не разрешил настройку питания. В своей «Тренерской» ему нужно открыть доступ
            тренеру и включить «Питание».
          </AppText>
          <EditorAction label="Проверить доступ к питанию" onPress={onCheckAccess} />
        </>
      )}
      {isEditing && (
        <TargetsEditor
          detail={detail}
          form={form}
          pending={pending}
          isBusy={isBusy}
          onChange={change}
          onSave={(command) => void save(command)}
        />
      )}
      {isEditing && news}
    </>
  );
}

/**
 * The index can serve as key because the rows hold no state and an entry may repeat. A day without
 * food gives no card at all.
 */
function FoodOfDay({ food }: { food: WardFood[] }) {
  if (food.length === 0) return null;
  return (
    <Card>
      {food.map((entry, place) => (
        <View key={place}>
          <AppText variant="bodyStrong">{foodTitle(entry)}</AppText>
          <FigureLine>{macroLine(entry.macros)}</FigureLine>
        </View>
      ))}
    </Card>
  );
}
