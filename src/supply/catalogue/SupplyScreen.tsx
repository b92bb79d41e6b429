import { router } from 'expo-router';
import { useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { Screen } from '@/ui/Screen';
import { space } from '@/ui/theme';
import { useOnFocus } from '@/ui/useOnFocus';
import { NO_CATALOG, supplyCatalog } from './createSupplyCatalog';
import { ProgramCard } from './ProgramCard';
import { checkSupplyStanding, standingIn, supplyStanding } from './supplyStanding';

const FACTS = [
  { icon: 'target-variant', text: 'под цель' },
  { icon: 'calendar-month-outline', text: 'цикл 30 дней' },
  { icon: 'chart-donut', text: 'объём участия' },
] as const;

const STEPS = {
  membership_status: {
    title: 'Заявка на рассмотрении',
    text: 'Членский кабинет появится после активации. Каталог уже можно смотреть.',
  },
  complete_profile: {
    title: 'Заполните профиль до конца',
    text: 'Это потребуется для приёма платежей. Заявление находится в профиле.',
  },
};

const openRegistration = () =>
  router.push({ pathname: '/(tabs)/profile', params: { focus: 'registration', reason: 'supply' } });

function visit() {
  void supplyCatalog.open();
  void checkSupplyStanding();
}

export function SupplyScreen() {
  const catalog = useSyncExternalStore(supplyCatalog.subscribe, supplyCatalog.get);
  const standing = standingIn(useSyncExternalStore(supplyStanding.subscribe, supplyStanding.get));
  const [refreshing, setRefreshing] = useState(false);

  useOnFocus(visit);

  async function onRefresh() {
    setRefreshing(true);
    await Promise.all([supplyCatalog.refresh(), supplyStanding.load()]);
    setRefreshing(false);
  }

  return (
    <Screen
      title="Снабжение"
      subtitle="Модули обеспечения под ваш режим, цель и расчётный объём участия."
      refresh={{ refreshing, onRefresh }}
    >
      <Facts />
      {standing && standing !== 'member' && (
        <Notice
          icon="shield-lock-outline"
          {...STEPS[standing]}
          action={{ label: 'Профиль', onPress: openRegistration }}
        />
      )}
      {catalog.kind === 'loading' && <Loading text="Загрузка каталога…" />}
      {catalog.kind === 'failed' && (
        <LoadFailure title={NO_CATALOG} text={catalog.text} onRetry={supplyCatalog.refresh} />
      )}
      {catalog.kind === 'ready' &&
        catalog.programs.map((program) => <ProgramCard key={program.id} program={program} />)}
    </Screen>
  );
}

function Facts() {
  return (
    <View style={styles.facts}>
      {FACTS.map(({ icon, text }) => (
        <View key={text} style={styles.fact}>
          <Icon name={icon} size={16} tone="accentSoft" />
          <AppText variant="meta" tone="soft">
            {text}
          </AppText>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  facts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.lg, rowGap: space.xs },
  fact: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
});
