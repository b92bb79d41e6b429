import { StyleSheet, View } from 'react-native';
import type { CoachingRole } from '@/coaching/mode/coachingRole';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { lines, radius, space } from '@/ui/theme';

const STEPS = [
  {
    title: 'Включите статус тренера и поделитесь кодом',
    text: 'Подопечный подключается на 90 дней. Затем связь нужно продлить.',
  },
  {
    title: 'Подопечный пользуется Velmolab',
    text: 'Его платежи наполняют ваши исследовательские пакеты.',
  },
  { title: 'Передайте исследования', text: 'После их принятия пополняется ваш личный паевой фонд.' },
  {
    title: 'Запросите возврат на банковский счёт',
    text: 'Например, доступно 1\u00a0000\u00a0₽ — можно запросить возврат этой суммы.',
  },
];

/** How the trainer programme works, for a member who isn't in it. */
export function CoachingIntroduction({ status }: { status: CoachingRole['trainer_status'] }) {
  if (status === 'active' || status === 'suspended') return null;
  return (
    <View style={styles.introduction}>
      <AppText variant="heading" role="heading" aria-level={2}>
        Стать тренером может каждый
      </AppText>
      <Card variant="hero" contentStyle={styles.promise}>
        <AppText variant="bodyStrong">Вести тренировки и питание необязательно.</AppText>
        <AppText tone="soft">
          Хотите помогать подопечным — создавайте тренировки, задавайте цели КБЖУ и следите за выполнением.
        </AppText>
      </Card>
      {STEPS.map(({ title, text }) => (
        <View key={title} style={styles.step}>
          <View aria-hidden style={styles.mark}>
            <AppText tone="accent">↓</AppText>
          </View>
          <View style={styles.words}>
            <AppText variant="bodyStrong">{title}</AppText>
            <AppText variant="small" tone="soft">
              {text}
            </AppText>
          </View>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  introduction: { gap: space.md },
  promise: { gap: space.xs },
  step: { flexDirection: 'row', gap: space.md },
  mark: {
    alignSelf: 'flex-start',
    paddingHorizontal: space.sm,
    paddingVertical: space.xxs,
    borderRadius: radius.pill,
    borderWidth: 1,
    borderColor: lines.accent,
  },
  words: { flex: 1, gap: space.xxs },
});
