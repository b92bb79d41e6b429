import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Divider } from '@/ui/Divider';
import { Icon, type IconName } from '@/ui/Icon';
import { radius, space, surfaces, type Tone } from '@/ui/theme';
import type { exerciseNotes } from './exerciseNotes';

export function NoteSections({ notes }: { notes: ReturnType<typeof exerciseNotes> }) {
  return (
    <Card>
      <Section icon="target" title="Зачем оно здесь" text={notes.purpose} />
      <Divider />
      <Section icon="arm-flex-outline" title="Что работает" text={notes.muscles} />
      <Divider />
      <Section icon="weight-lifter" title="Как выполнять" text={notes.technique}>
        {notes.cues.length > 0 && (
          <View style={styles.cues}>
            {notes.cues.map((cue, at) => (
              <AppText key={at} variant="meta" tone="accentSoft" style={styles.cue}>
                {cue}
              </AppText>
            ))}
          </View>
        )}
      </Section>
      <Divider />
      <Section icon="alert-outline" tone="warning" title="Опасность и стоп-сигналы" text={notes.safety} />
      <Divider />
      <Section
        icon="alert-circle-outline"
        title="Частые ошибки"
        text={notes.mistakes.map((mistake) => `• ${mistake}`).join('\n')}
      />
      <Divider />
      <Section icon="trending-up" title="КПД и эффективность" text={notes.efficiency} />
    </Card>
  );
}

interface SectionProps {
  icon: IconName;
  tone?: Tone;
  title: string;
  text?: string;
  children?: ReactNode;
}

export function Section({ icon, tone = 'accent', title, text, children }: SectionProps) {
  return (
    <View style={styles.section}>
      <View style={styles.head}>
        <Icon name={icon} tone={tone} />
        <AppText variant="bodyStrong" role="heading" aria-level={2} style={styles.title}>
          {title}
        </AppText>
      </View>
      {!!text && (
        <AppText variant="small" tone="soft">
          {text}
        </AppText>
      )}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  section: { gap: space.xs },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  title: { flex: 1 },
  cues: { flexDirection: 'row', flexWrap: 'wrap', gap: space.xs, paddingTop: space.xs },
  cue: {
    flexShrink: 1,
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderRadius: radius.control,
    backgroundColor: surfaces.selected,
  },
});
