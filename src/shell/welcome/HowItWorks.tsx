/*
 * Explains the app in a card of numbered steps, joined by a vertical line down their left side.
 * The rows are drawn from a constant list, and the spacing constants tie the length of the line to
 * the gaps it has to cross.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { StepNumber } from '@/ui/StepNumber';
import { lines, radius, space, surfaces } from '@/ui/theme';

interface Step {
  icon: IconName;
  title: string;
  text: string;
}

/**
 * The position gives the number, index + 1, and the title is the React key, so titles must differ.
 */
const STEPS: Step[] = [
  { icon: 'target', title: 'Цель', text: 'выбираешь результат' },
  { icon: 'clipboard-text-outline', title: 'План', text: 'система собирает рацион и тренировки' },
  { icon: 'pulse', title: 'Контроль', text: 'прогресс подсказывает, что менять' },
  { icon: 'shopping-outline', title: 'Снабжение', text: 'продукты и покупки связаны с планом' },
];

export function HowItWorks() {
  return (
    <Card title="Как это работает">
      <View role="list" style={styles.steps}>
        {STEPS.map((step, index) => (
          <StepRow key={step.title} number={index + 1} {...step} />
        ))}
      </View>
    </Card>
  );
}

/**
 * Being accessible as a whole, the row is read out as one item. The line leads on to the next
 * number, so the last row has none: of four steps, the first three draw it.
 */
function StepRow({ number, icon, title, text }: Step & { number: number }) {
  return (
    <View role="listitem" accessible style={styles.row}>
      <View style={styles.rail}>
        <StepNumber number={number} />
        {number < STEPS.length && <View style={styles.line} />}
      </View>
      <View style={styles.card}>
        <View style={styles.title}>
          <Icon name={icon} size={18} tone="accent" />
          <AppText variant="bodyStrong" style={styles.shrinking}>
            {title}
          </AppText>
        </View>
        <AppText variant="small" tone="muted">
          {text}
        </AppText>
      </View>
    </View>
  );
}

const GAP = space.sm;
/** Puts the number level with the title. */
const NUMBER_TOP = 6;

/**
 * The line fills what is left of the rail and, by its negative margin, reaches GAP + NUMBER_TOP
 * below its row: across the gap and the next rail's top padding, right up to the next number.
 * Spacing changed past these two constants would leave a break or an overlap.
 */
const styles = StyleSheet.create({
  steps: { gap: GAP },
  row: { flexDirection: 'row', gap: space.md },
  rail: { alignItems: 'center', paddingTop: NUMBER_TOP },
  line: { flex: 1, width: 1, marginBottom: -(GAP + NUMBER_TOP), backgroundColor: lines.accent },
  card: {
    flex: 1,
    paddingHorizontal: space.md,
    paddingVertical: 9,
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
  title: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  shrinking: { flexShrink: 1 },
});
