/*
 * Shows the soup choice of one week: the week and its standing, the number of portions with
 * buttons to change it, and the latest message. It keeps no state of its own: everything is read
 * from the `week` store, and the buttons call back into it, so a change returns as a new render.
 * Once the week is locked, the portions stay visible but can't be changed.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { IconButton } from '@/ui/IconButton';
import { Notice } from '@/ui/Notice';
import { Spinner } from '@/ui/Spinner';
import { radius, space, surfaces } from '@/ui/theme';
import { useStore } from '../useStore';
import type { SoupWeek } from './createSoupWeek';
import { locksWeek, MOST_PORTIONS } from './soupModeClient';

export function SoupWeekCard({ week }: { week: SoupWeek }) {
  const { soupSetting, soupApplication, soupWeekLoading, soupBusy, mealsPerWeek, soupMessage } =
    useStore(week);
  // The lock is derived from the application on each render and not stored, so it can't drift from
  // what the store holds.
  const soupWeekLocked = locksWeek(soupApplication);
  // Used only while the week is not locked; a locked one has its own wording below.
  const openStanding = soupSetting?.enabled ? 'готов к подтверждению' : 'готов к настройке';
  // Stops both buttons, during a request as well as after the lock, so the portions can't change
  // under a running request. Loading the week shows the spinner but doesn't stop them. Each button
  // also has its own end of the range, 1 and `MOST_PORTIONS`.
  const isFixed = soupBusy || soupWeekLocked;
  return (
    <Card variant="instrument" contentStyle={styles.card}>
      <View>
        <View style={styles.line}>
          <AppText variant="subheading" role="heading" aria-level={2} style={styles.words}>
            Суп на неделю
          </AppText>
          {(soupWeekLoading || soupBusy) && <Spinner />}
        </View>
        <AppText variant="small" tone={soupWeekLocked ? 'success' : 'muted'}>
          {week.weekKey
            ? `${week.weekKey} · ${soupWeekLocked ? 'выбор зафиксирован' : openStanding}`
            : 'Открой из плана недели, чтобы выбрать активную неделю'}
        </AppText>
      </View>
      <View style={styles.line}>
        <AppText tone="soft" style={styles.words}>
          Порций в неделю
        </AppText>
        <View style={styles.stepper}>
          <IconButton
            icon="minus"
            label="Меньше порций"
            tone="accent"
            disabled={isFixed || mealsPerWeek <= 1}
            onPress={() => week.stepPortions(-1)}
          />
          <AppText variant="figure" aria-live="polite">
            {mealsPerWeek}
          </AppText>
          <IconButton
            icon="plus"
            label="Больше порций"
            tone="accent"
            disabled={isFixed || mealsPerWeek >= MOST_PORTIONS}
            onPress={() => week.stepPortions(1)}
          />
        </View>
      </View>
      {soupWeekLocked && (
        <AppText variant="small" tone="muted">
          Эта неделя уже пересобрана с супом. Выбор и порции для неё больше не меняются.
        </AppText>
      )}
      {soupMessage && <Notice {...soupMessage} />}
    </Card>
  );
}

/**
 * `words` grows to fill its line, which pushes the spinner or the stepper to the far edge; with
 * `flexWrap` these drop to the next line when there is no room.
 */
const styles = StyleSheet.create({
  card: { gap: space.sm },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.sm },
  words: { flexGrow: 1 },
  stepper: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    borderRadius: radius.pill,
    backgroundColor: surfaces.control,
  },
});
