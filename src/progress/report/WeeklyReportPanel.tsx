/*
 * Lays out the weekly report: its standing, the choice of next week's training days, photos,
 * measurements and the button that saves. What is shown is derived from three sources: the tab's
 * state, the check-in's standing and the report's form. The panel changes none of them itself, and
 * every press or typed text goes to a method of the report, whose change then comes back through
 * the props. Opener heads the two folding parts, while Photos and Measurements make up the second
 * one.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { BodyIllustration } from '@/ui/bodyMap/BodyIllustration';
import { Button } from '@/ui/Button';
import { Icon, type IconName } from '@/ui/Icon';
import { NumberField } from '@/ui/NumberField';
import { ProgressPanel } from '@/ui/ProgressWorkspace';
import { Tappable, type TappableProps } from '@/ui/Tappable';
import { lines, radius, space, surfaces, tones } from '@/ui/theme';
import { useFieldChain } from '@/ui/useFieldChain';
import { useLargeText } from '@/ui/useLargeText';
import { buildUrl } from '../buildUrl';
import { Pill } from '../panels/Pill';
import { PhotoCard, PhotoPair } from '../photos/PhotoCard';
import { PhotoGuide } from '../photos/PhotoGuide';
import type { ProgressState } from '../progressState';
import type { ReportForm, WeeklyReport } from './createWeeklyReport';
import { NextWeekTrainingDaySelector } from './NextWeekTrainingDaySelector';
import type { WeeklyCheckin } from './weeklyCheckin';

/**
 * The side is at once the key of the picked photos, the argument for picking one and the choice of
 * guide. With "as const" it stays a literal type, which these uses need.
 */
const SIDES = [
  { side: 'front', title: 'Спереди', hint: 'Ровно, камера на уровне груди' },
  { side: 'side', title: 'Сбоку', hint: 'Встань боком, руки свободно' },
] as const;

/** In the order of the form, two in a row. */
const FIELDS = [
  { field: 'weight_kg', label: 'Вес, кг' },
  { field: 'chest_cm', label: 'Грудь, см' },
  { field: 'waist_cm', label: 'Талия, см' },
  { field: 'hip_cm', label: 'Бёдра, см' },
  { field: 'neck_cm', label: 'Шея, см' },
  { field: 'biceps_cm', label: 'Бицепс, см' },
] as const;

interface WeeklyReportPanelProps {
  /**
   * Holds what was typed and chosen, as measurementDraft and nextTrainingDaysPref, so both outlive
   * this panel.
   */
  state: ProgressState;
  checkin: WeeklyCheckin;
  report: WeeklyReport;
  /**
   * Holds only the picked photos, which parts are open and whether a save is running.
   */
  form: ReportForm;
}

/** Whether the week's report is due, and the form for it. */
export function WeeklyReportPanel({ state, checkin, report, form }: WeeklyReportPanelProps) {
  const { weeklyCheckinOpen, weeklyCheckinNote, todayPhotoRun } = checkin;
  // A run of today counts as both photos. Without one, both sides must be picked, since a single
  // side can't be analysed.
  const weeklyPhotosReady = !!todayPhotoRun || !!(form.photos.front && form.photos.side);
  // Ready photos keep the form open whatever the toggle says, and a closed week hides it whatever
  // else holds. With one photo picked the toggle still decides.
  const showsForm = weeklyCheckinOpen && (form.arePhotosOpen || weeklyPhotosReady);
  // Used only while the week is open. Otherwise the opener shows the check-in's note in its place.
  const formStanding = weeklyPhotosReady
    ? 'Фото готовы · проверь замеры'
    : 'Заполните замеры · фото необязательны';
  // The button stays disabled until the week is open and all measurements are complete, but photos
  // are not asked for. The day selector gets the plan's start only once the server's day is known
  // too, and until then shows its waiting text. It is given the week after the one being reported,
  // so a report for week index 3 chooses days for index 4. Those days can be opened and chosen
  // even while the report itself is not due.
  return (
    <ProgressPanel
      name="report"
      title="Недельный отчёт"
      footer={
        <Button
          label={form.isSaving ? 'Сохраняю…' : 'Сохранить недельное обновление'}
          busy={form.isSaving}
          disabled={!weeklyCheckinOpen || !checkin.weeklyMeasurementsComplete}
          onPress={report.submitWeeklyCheckin}
        />
      }
    >
      <View style={styles.heading}>
        <Icon name="calendar-check-outline" tone="accent" />
        <AppText variant="subheading" role="heading" aria-level={2} style={styles.title}>
          Еженедельное обновление
        </AppText>
        <Pill text={checkin.weeklyReportBadge} color={tones.accent} />
      </View>
      {!!weeklyCheckinNote && (
        <AppText variant="small" tone="soft">
          {weeklyCheckinNote}
        </AppText>
      )}
      <Opener
        icon="dumbbell"
        title="Тренировочные дни"
        text={`Следующая неделя · ${state.nextTrainingDaysPref.length}/7 выбрано`}
        isOpen={form.areDaysOpen}
        onPress={report.toggleDays}
      />
      {form.areDaysOpen && (
        <NextWeekTrainingDaySelector
          planStartYmd={state.serverTodayYmd && state.planStartYmd}
          weekIndex={checkin.weeklyCheckinTarget.weekIndex + 1}
          days={state.nextTrainingDaysPref}
          disabled={form.isSaving}
          onToggle={report.toggleTrainingDay}
        />
      )}
      <Opener
        icon="camera-outline"
        title="Фото и замеры"
        text={weeklyCheckinOpen ? formStanding : weeklyCheckinNote}
        isOpen={showsForm}
        staysAsItIs={!weeklyCheckinOpen || weeklyPhotosReady}
        disabled={!weeklyCheckinOpen}
        onPress={report.toggleWeeklyPhotoPanel}
      />
      <AppText variant="meta" tone="muted">
        Фото помогает наблюдать изменения, но не меняет КБЖУ. Решение строится по замерам, подтверждённому
        питанию и недельным фактам.
      </AppText>
      {showsForm && (
        <>
          <Photos run={todayPhotoRun} report={report} form={form} />
          <Measurements draft={state.measurementDraft} report={report} isSaving={form.isSaving} />
        </>
      )}
    </ProgressPanel>
  );
}

/**
 * Takes the press and the disabled state straight from Tappable, so their types follow it.
 */
interface OpenerProps extends Pick<TappableProps, 'disabled' | 'onPress'> {
  icon: IconName;
  title: string;
  text: string;
  isOpen: boolean;
  /** A press opens or closes nothing now. */
  staysAsItIs?: boolean;
}

/**
 * Heads a folding part but doesn't hold whether it is open, which the caller decides. staysAsItIs
 * only takes the chevron away, and it is "disabled" that stops presses.
 */
function Opener({ icon, title, text, isOpen, staysAsItIs, ...press }: OpenerProps) {
  const largeText = useLargeText();
  // With large text the leading icon goes, which leaves its width to the words. The chevron
  // remains, as it tells the state.
  return (
    <Tappable aria-expanded={isOpen} style={styles.opener} {...press}>
      {!largeText && <Icon name={icon} tone="accent" />}
      <View style={styles.title}>
        <AppText variant="bodyStrong">{title}</AppText>
        {!!text && (
          <AppText variant="small" tone="muted">
            {text}
          </AppText>
        )}
      </View>
      {!staysAsItIs && <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} tone="muted" />}
    </Tappable>
  );
}

/**
 * Borrows its types from the panel and the check-in, so a change there shows up here when
 * compiling.
 */
interface PhotosProps extends Pick<WeeklyReportPanelProps, 'report' | 'form'> {
  run: WeeklyCheckin['todayPhotoRun'];
}

/**
 * Shows the two sides as cards, either to pick a photo or to see the one already there.
 */
function Photos({ run, report, form }: PhotosProps) {
  // Both links are built on each render, also without a run, so that the lookup below works for
  // either side.
  const uploaded = { front: buildUrl(run?.front_photo ?? ''), side: buildUrl(run?.side_photo ?? '') };
  return (
    <>
      <AppText variant="small" tone="soft">
        Фото необязательны. Для анализа фото нужны оба ракурса.
      </AppText>
      <PhotoPair>
        {SIDES.map(({ side, title, hint }) => {
          // A photo picked on this phone goes before the uploaded one, so the card doesn't change
          // its picture when today's run arrives after a save.
          const photo = form.photos[side] || uploaded[side];
          // Once today's run exists the cards are locked, because the report uses that run and
          // would ignore a newly picked photo. They are locked during a save as well.
          return (
            <PhotoCard
              key={side}
              title={title}
              hint={hint}
              aria-label={photo ? `${title}: фото есть` : `${title}: выбрать фото`}
              photo={photo}
              disabled={!!run || form.isSaving}
              onPress={() => report.pickWeeklyPhoto(side)}
            >
              <PhotoGuide side={side} />
            </PhotoCard>
          );
        })}
      </PhotoPair>
      {run && (
        <AppText variant="small" tone="success">
          Фото за сегодня уже загружены, используем их для недельного обновления.
        </AppText>
      )}
    </>
  );
}

interface MeasurementsProps {
  draft: ProgressState['measurementDraft'];
  report: WeeklyReport;
  /**
   * Makes the fields read-only while a save is on its way.
   */
  isSaving: boolean;
}

/**
 * Draws the figure and the six fields from the same draft, so the figure follows the typing. The
 * values are texts as typed, which may be half finished.
 */
function Measurements({ draft, report, isSaving }: MeasurementsProps) {
  const largeText = useLargeText();
  // Takes the fields in the order of FIELDS, and the same submit as the button. Moving an entry
  // there therefore changes both the layout and the way from field to field. What chained returns
  // is spread last into NumberField and wins over props of the same name.
  const chained = useFieldChain(
    FIELDS.map(({ field }) => field),
    report.submitWeeklyCheckin,
  );
  // Weight is left out, as the figure has no place for it, and hip_cm goes in under the name
  // "hips".
  const { chest_cm, waist_cm, hip_cm, neck_cm, biceps_cm } = draft;
  return (
    <>
      <BodyIllustration
        values={{ chest: chest_cm, waist: waist_cm, hips: hip_cm, neck: neck_cm, biceps: biceps_cm }}
      />
      <AppText variant="subheading" role="heading" aria-level={3}>
        Замеры тела
      </AppText>
      <View style={styles.fields}>
        {FIELDS.map(({ field, label }) => (
          <NumberField
            key={field}
            label={label}
            labelInside
            value={draft[field]}
            onChangeText={(text) => report.editMeasurement(field, text)}
            // What is typed now would not go out, and the week is closed afterwards.
            readOnly={isSaving}
            style={[styles.field, largeText && styles.whole]}
            {...chained(field)}
          />
        ))}
      </View>
      <AppText variant="meta" tone="muted">
        Мерь так же, как в профиле: без натяжения ленты, в одно и то же время суток.
      </AppText>
    </>
  );
}

/**
 * The title style serves both the heading and the openers: it takes the rest of the row and so
 * pushes the pill or the chevron to its end. Fields at 40% stand two in a row and grow to fill it,
 * and large text gives each a row of its own.
 */
const styles = StyleSheet.create({
  heading: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.sm },
  title: { flex: 1 },
  opener: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    padding: space.md,
    borderRadius: radius.row,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
  fields: { flexDirection: 'row', flexWrap: 'wrap', gap: space.md },
  // With the gap, three don't fit into a row.
  field: { flexGrow: 1, flexBasis: '40%' },
  whole: { flexBasis: '100%' },
});
