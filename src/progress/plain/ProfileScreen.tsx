/*
 * Loads the last analysis into a resource and shows one of three things: a spinner, the analysis,
 * or a line saying there is no data. Failures are also told in an alert, apart from what the page
 * shows. From a loaded analysis the member can set a reminder for new photos, which reports its
 * own outcome through alerts.
 */
import { useEffect, useState } from 'react';
import { ActivityIndicator, Image, StyleSheet, View } from 'react-native';
import { clock } from '@/lib/clock';
import { failureText } from '@/lib/failureText';
import { reschedulePhotoReminderFrom } from '@/lib/progress/photoReminder';
import { createResource, type ResourceState } from '@/lib/resource';
import { alerts } from '@/platform/alerts';
import { space } from '@/ui/theme';
import { useResource } from '@/ui/useResource';
import { INK, PlainButton, PlainPage, PlainText } from '@/ui/PlainPage';
import { buildUrl } from '../buildUrl';
import { getLastAnalysis } from './lastAnalysis';

/**
 * Derived from the loader, so a field changed there is checked here too. Null is taken out because
 * the page is rendered only with a value.
 */
type Analysis = NonNullable<Awaited<ReturnType<typeof getLastAnalysis>>>;

/** The last photo analysis as the service holds it. */
export function ProfileScreen() {
  // The initialiser runs once per mount, so renders share one resource rather than each creating a
  // new one.
  const [analysis] = useState(() => createResource(getLastAnalysis));
  const { state } = useResource(analysis);
  const error = errorOf(state);
  // Showing an alert is a side effect and must stay out of rendering. With the error as
  // dependency, a later render with the same error does not repeat it.
  useEffect(() => {
    if (error) alerts.show('Ошибка', failureText(error, 'Не удалось загрузить профиль.'));
  }, [error]);

  // A null value counts as loaded but empty: it gets the same line as a failure, yet no alert.
  return (
    <PlainPage>
      {state.kind === 'loading' && (
        <View style={styles.middle}>
          <ActivityIndicator aria-hidden size="large" color={INK} />
          <PlainText>Загрузка профиля...</PlainText>
        </View>
      )}
      {state.kind === 'ready' && state.value && <AnalysisPage {...state.value} />}
      {(state.kind === 'failed' || (state.kind === 'ready' && !state.value)) && (
        <View style={styles.middle}>
          <PlainText centered>Нет данных для отображения</PlainText>
        </View>
      )}
    </PlainPage>
  );
}

/**
 * A failed refresh leaves the state ready, so the error is read from there as well; the member
 * gets the alert while the earlier analysis stays on the page.
 */
function errorOf(state: ResourceState<unknown>): unknown {
  if (state.kind === 'failed') return state.error;
  return state.kind === 'ready' ? state.refreshError : undefined;
}

/**
 * A missing photo comes as an empty text and is filtered out before an address is built from it.
 * The measurement lines can serve as keys because they begin with different labels.
 */
function AnalysisPage({ userId, date, photos, measurements, recommendation }: Analysis) {
  return (
    <>
      <PlainText variant="heading" role="heading">{`Профиль: ${userId}`}</PlainText>
      <PlainText>{`Анализ от ${date}`}</PlainText>
      <View style={styles.photos}>
        {photos.filter(Boolean).map((path) => (
          <Image key={path} aria-hidden source={{ uri: buildUrl(path) }} style={styles.photo} />
        ))}
      </View>
      <View>
        <PlainText variant="subheading" role="heading" aria-level={2}>
          Антропометрия:
        </PlainText>
        {measurements.map((line) => (
          <PlainText key={line}>{line}</PlainText>
        ))}
      </View>
      <View>
        <PlainText variant="subheading" role="heading" aria-level={2}>
          Рекомендации:
        </PlainText>
        <PlainText>{recommendation || 'Данные появятся после анализа'}</PlainText>
      </View>
      <PlainButton title="🔔 Напомнить через неделю" onPress={remindInAWeek} />
    </>
  );
}

/**
 * Success is told only after the rescheduling has answered true. A false answer leads to the
 * advice about notification settings, and a thrown error to its own text.
 */
async function remindInAWeek() {
  try {
    if (await reschedulePhotoReminderFrom(clock.now())) {
      alerts.show('✅ Напоминание установлено', 'Мы напомним через 7 дней сделать новое фото!');
    } else {
      alerts.show('Ошибка', 'Разреши уведомления в настройках телефона, чтобы получить напоминание.');
    }
  } catch (error) {
    alerts.show('Ошибка', failureText(error, 'Не удалось установить напоминание.'));
  }
}

const styles = StyleSheet.create({
  middle: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: space.md },
  photos: { flexDirection: 'row', flexWrap: 'wrap', gap: space.md },
  photo: { width: 150, height: 250, borderRadius: 12 },
});
