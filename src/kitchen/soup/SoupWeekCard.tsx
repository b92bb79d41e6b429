import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { IconButton } from '@/ui/IconButton';
import { Notice } from '@/ui/Notice';
import { Spinner } from '@/ui/Spinner';
import { radius, space, surfaces } from '@/ui/theme';
import { useStore } from '../useStore';
import type { SoupWeek } from './createSoupWeek';
import { MOST_PORTIONS } from './soupModeClient';

export function SoupWeekCard({ week }: { week: SoupWeek }) {
  const { isEnabled, isLocked, isLoading, isBusy, portions, message } = useStore(week);
  const openStanding = isEnabled ? 'готов к подтверждению' : 'готов к настройке';
  const isFixed = isBusy || isLocked;
  return (
    <Card variant="instrument" contentStyle={styles.card}>
      <View>
        <View style={styles.line}>
          <AppText variant="subheading" role="heading" aria-level={2} style={styles.words}>
            Суп на неделю
          </AppText>
          {(isLoading || isBusy) && <Spinner />}
        </View>
        <AppText variant="small" tone={isLocked ? 'success' : 'muted'}>
          {week.weekKey
            ? `${week.weekKey} · ${isLocked ? 'выбор зафиксирован' : openStanding}`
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
            disabled={isFixed || portions <= 1}
            onPress={() => week.stepPortions(-1)}
          />
          <AppText variant="figure" aria-live="polite">
            {portions}
          </AppText>
          <IconButton
            icon="plus"
            label="Больше порций"
            tone="accent"
            disabled={isFixed || portions >= MOST_PORTIONS}
            onPress={() => week.stepPortions(1)}
          />
        </View>
      </View>
      {isLocked && (
        <AppText variant="small" tone="muted">
          Эта неделя уже пересобрана с супом. Выбор и порции для неё больше не меняются.
        </AppText>
      )}
      {message && <Notice {...message} />}
    </Card>
  );
}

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
