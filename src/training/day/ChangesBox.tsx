import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { cancelTrainingPatch } from '../exercise/createSubstitutions';
import { openExerciseDetail } from '../exercise/exerciseRoute';
import { itemReplacementPatchId, itemTitle } from '../workout/items';
import type { ActivityDay } from './activityDay';
import { replacedLine } from './ExerciseSummary';

/** The day's substitutions, each with the way to take it back. Nothing when there are none. */
export function ChangesBox({ day }: { day: ActivityDay }) {
  const [cancellingId, setCancellingId] = useState('');
  const applied = day.entries.filter(({ item }) => itemReplacementPatchId(item));
  if (applied.length + day.skippedPatches.length === 0) return null;

  async function cancel(patchId: string) {
    setCancellingId(patchId);
    await cancelTrainingPatch(patchId, day.owner);
    setCancellingId('');
  }

  const cancelButton = (label: string, patchId: string) => (
    <Button
      compact
      variant="secondary"
      label={label}
      busy={cancellingId === patchId}
      disabled={cancellingId !== ''}
      onPress={() => cancel(patchId)}
    />
  );

  return (
    <Card contentStyle={styles.card}>
      <Lines
        title="Изменения тренировки"
        text={`${applied.length} применено · ${day.skippedPatches.length} не применено`}
      />
      {applied.map((entry) => (
        <Change key={entry.key} action={cancelButton('Отменить', itemReplacementPatchId(entry.item))}>
          <Tappable onPress={() => openExerciseDetail(day, entry)} style={styles.wide}>
            <Lines title={itemTitle(entry.item)} text={replacedLine(entry.item)} />
          </Tappable>
        </Change>
      ))}
      {day.skippedPatches.map(({ id, reason }) => (
        <Change key={id} action={cancelButton('Убрать', id)}>
          <Icon name="alert-outline" tone="warning" />
          <View style={styles.wide}>
            <Lines title="Замена не применена" text={reason} />
          </View>
        </Change>
      ))}
    </Card>
  );
}

function Change({ action, children }: { action: ReactNode; children: ReactNode }) {
  const largeText = useLargeText();
  return (
    <View style={[styles.change, !largeText && styles.row]}>
      <View style={[styles.row, !largeText && styles.wide]}>{children}</View>
      <View>{action}</View>
    </View>
  );
}

function Lines({ title, text }: { title: string; text: string }) {
  return (
    <View>
      <AppText variant="smallStrong">{title}</AppText>
      <AppText variant="meta" tone="muted">
        {text}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.sm, padding: space.md },
  change: { gap: space.sm, paddingTop: space.sm, borderTopWidth: 1, borderTopColor: lines.soft },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  wide: { flex: 1 },
});
