import { router } from 'expo-router';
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
import { EXPERIENCES, GENDERS, RETURNING_OPTIONS } from '../form/choices';
import type { FormChanges, ProfileTabForm } from '../form/profileForm';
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
  field: Chain<'height' | 'weight'>;
  onGenderLayout: (event: LayoutChangeEvent) => void;
  onEdit: (changes: FormChanges) => void;
}

export function BodyParameters(props: BodyParametersProps) {
  const { gender, age, height, weight, experience, returning, locked, field, onGenderLayout, onEdit } = props;
  const isInSight = use(BodyScannerVisibility);
  const typing = useTyping();
  return (
    <>
      <BodyScannerVisibility value={isInSight && !typing}>
        <BodyIllustration height={height} weight={weight} />
      </BodyScannerVisibility>
      <LinkCard
        icon="tape-measure"
        title="Замеры тела"
        subtitle="Обхваты, фото и анализ"
        onPress={() => router.push('/screens/BodyInputScreen')}
      />
      <View onLayout={onGenderLayout} style={styles.section}>
        <SectionHeader title="Основные параметры" />
        <Tiles
          label="Пол"
          options={GENDERS}
          selected={gender}
          minWidth={120}
          onPress={(value) => onEdit({ gender: value })}
        >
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
            onChangeText={(text) => onEdit({ height: text })}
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
          onChangeText={(text) => onEdit({ weight: text })}
        />
      </View>
      <View style={[styles.section, styles.tight]}>
        <SectionHeader title="Тренировочный опыт" />
        <Chips
          label="Тренировочный опыт"
          options={EXPERIENCES}
          selected={experience}
          onPress={(value) => onEdit({ experience: value })}
        />
        <Hint>Опыт влияет на стартовую нагрузку.</Hint>
      </View>
      <View style={[styles.section, styles.tight]}>
        <AppText variant="bodyStrong">Когда вы регулярно тренировались последний раз?</AppText>
        <Chips
          label="Последние регулярные тренировки"
          options={RETURNING_OPTIONS}
          selected={returning}
          onPress={(value) => onEdit({ returning: value })}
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
