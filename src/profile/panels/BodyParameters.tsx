/*
 * Draws the body part of the profile tab: the figure, a link to measurements, gender, age, height,
 * weight and training background. Values come in as the form's texts and edits leave through one
 * callback per field, so the component holds no form data and checks nothing. The figure follows
 * height and weight as they are typed. Age is read-only, and so is weight once `locked` is set.
 */
import { use } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { BodyIllustration } from '@/ui/bodyMap/BodyIllustration';
import { BodyScannerVisibility } from '@/ui/bodyMap/useBodyScanner';
import { Chips } from '@/ui/Chips';
import { NumberField } from '@/ui/NumberField';
import { TextField } from '@/ui/TextField';
import { space } from '@/ui/theme';
import { useTyping } from '@/ui/useTyping';
import { GENDERS } from '../form/choices';
import type { ProfileTabForm } from '../form/profileForm';
import type { Chain } from '../screen/useTabView';
import { LinkCard } from './LinkCard';
import { Hint, SectionHeader } from './SectionHeader';
import { Tiles } from './Tiles';

interface BodyParametersProps extends Pick<
  ProfileTabForm,
  'gender' | 'age' | 'height' | 'weight' | 'experience' | 'returning'
> {
  /** A started plan has fixed the start weight. */
  locked: boolean;
  /**
   * Each text is both the value stored and the label shown, unlike `returningOptions`, which pairs
   * a code with its label.
   */
  experiences: string[];
  returningOptions: { value: string; label: string }[];
  /**
   * Links the two number fields for moving from one to the next. A locked weight is not asked for
   * its link: the `false` that is spread instead adds no props.
   */
  field: Chain<'height' | 'weight'>;
  /**
   * Reports the layout of the whole section that opens with the gender tiles. The position in it
   * is relative to the parent view, not to the screen.
   */
  onGenderLayout: (event: LayoutChangeEvent) => void;
  onGender: (gender: string) => void;
  /**
   * Gets the text as typed, as does `onWeight`. A half-typed number is normal here, and the range
   * is judged only by `findFault`.
   */
  onHeight: (text: string) => void;
  onWeight: (text: string) => void;
  onExperience: (experience: string) => void;
  /**
   * Gets the option's code, not its label. To show as selected after a reload, a code must be one
   * that `normalizeTrainingReturning` gives back, such as "2_4w".
   */
  onReturning: (code: string) => void;
  onMeasurements: () => void;
}

export function BodyParameters(props: BodyParametersProps) {
  const { gender, age, height, weight, experience, returning, locked, experiences, returningOptions, field } =
    props;
  const { onGenderLayout, onGender, onHeight, onWeight, onExperience, onReturning, onMeasurements } = props;
  // The value set by a provider further up. It is combined with `typing` below and never replaced
  // by it, so a figure that is already out of sight stays so when typing ends.
  const isInSight = use(BodyScannerVisibility);
  const typing = useTyping();
  // The inner provider wraps the illustration alone, so typing changes visibility for the figure
  // and for nothing else on the panel.
  return (
    <>
      <BodyScannerVisibility value={isInSight && !typing}>
        <BodyIllustration height={height} weight={weight} />
      </BodyScannerVisibility>
      <LinkCard
        icon="tape-measure"
        title="Замеры тела"
        subtitle="Обхваты, фото и анализ"
        onPress={onMeasurements}
      />
      <View onLayout={onGenderLayout} style={styles.section}>
        <SectionHeader title="Основные параметры" />
        <Tiles label="Пол" options={GENDERS} selected={gender} minWidth={120} onPress={onGender}>
          {({ label }, tone) => (
            <AppText variant="bodyStrong" tone={tone}>
              {label}
            </AppText>
          )}
        </Tiles>
        <View style={styles.pair}>
          <TextField
            label="Возраст"
            aria-label="Возраст из даты рождения"
            placeholder="—"
            value={age}
            readOnly
            style={styles.half}
          />
          <NumberField
            {...field('height')}
            label="Рост, см"
            aria-label="Рост в сантиметрах"
            placeholder="178"
            inputMode="numeric"
            value={height}
            onChangeText={onHeight}
            style={styles.half}
          />
        </View>
        <Hint>Возраст рассчитывается из даты рождения в личных данных.</Hint>
        <NumberField
          {...(!locked && field('weight'))}
          label="Стартовый вес, кг"
          aria-label="Стартовый вес в килограммах"
          placeholder="78"
          hint={
            locked ? 'Стартовый вес зафиксирован до сброса плана. Новые значения вносятся в «Прогрессе».' : ''
          }
          icon={locked ? 'lock-outline' : undefined}
          readOnly={locked}
          value={weight}
          onChangeText={onWeight}
        />
      </View>
      <View style={[styles.section, styles.tight]}>
        <SectionHeader title="Тренировочный опыт" />
        <Chips
          label="Тренировочный опыт"
          options={experiences.map((value) => ({ value, label: value }))}
          selected={experience}
          onPress={onExperience}
        />
        <Hint>Опыт влияет на стартовую нагрузку.</Hint>
      </View>
      <View style={[styles.section, styles.tight]}>
        <AppText variant="bodyStrong">Когда вы регулярно тренировались последний раз?</AppText>
        <Chips
          label="Последние регулярные тренировки"
          options={returningOptions}
          selected={returning}
          onPress={onReturning}
        />
        <Hint>Стаж определяет уровень программы, а перерыв — нагрузку первых недель.</Hint>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  section: { gap: space.md, paddingTop: space.md },
  tight: { gap: space.sm },
  pair: { flexDirection: 'row', gap: space.sm },
  half: { flex: 1 },
});
