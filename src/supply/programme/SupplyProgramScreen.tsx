/*
 * Shows one supply programme with its volume and the options to choose from. The store made on the
 * first render loads whenever the screen gains focus and cancels when it loses it, and its state
 * decides between loading, failure and content. Choosing an option pushes the item's route, while
 * leaving goes back to the plan day that led here or to the supply list.
 */
import { router, useIsFocused, useNavigation } from 'expo-router';
import { useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { EmptyState } from '@/ui/EmptyState';
import { goBack } from '@/ui/goBack';
import { Icon } from '@/ui/Icon';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { Screen } from '@/ui/Screen';
import { space } from '@/ui/theme';
import { useBackButton } from '@/ui/useBackButton';
import { useOnFocus } from '@/ui/useOnFocus';
import { openMembershipEntry } from '../openMembershipEntry';
import { CompactSupplyOptions } from '../item/CompactSupplyOptions';
import type { SupplyChoice } from '../item/optionGroups';
import type { SupplyProgram } from '../records/supplyProgram';
import { createSupplyProgram } from './createSupplyProgram';
import { getCategoryIcon, getSectionTitle } from './programTexts';
import { VolumeCard } from './VolumeCard';

interface SupplyProgramScreenProps {
  /** Another programme needs another screen: give it as the `key`, too. */
  id: string;
  /** The day of the plan that led here, and its section. */
  returnTo: { day: string; section: string } | null;
}

/**
 * A missing flavorMode adds no key at all, because spreading a falsy value gives nothing.
 */
const getSupplyItemRoute = (id: string, { item, flavorMode }: SupplyChoice) =>
  ({
    pathname: '/supply/[id]/item/[itemId]',
    params: { id, itemId: item.id, ...(flavorMode && { flavorMode }) },
  }) as const;

export function SupplyProgramScreen({ id, returnTo }: SupplyProgramScreenProps) {
  const navigation = useNavigation();
  // The initialiser runs on the first render alone, so a later id would never reach the store
  // while this screen stays mounted.
  const [supplyProgram] = useState(() => createSupplyProgram(id));
  const { content, isGuest } = useSyncExternalStore(supplyProgram.subscribe, supplyProgram.get);
  // Null while loading and after a failure, which hides the notice, the volume and the options
  // together and leaves the general title.
  const program = content.kind === 'ready' ? content.program : null;
  useOnFocus(supplyProgram.open, supplyProgram.close);

  // Replacing keeps this screen from staying in the history behind the plan day.
  const leave = () =>
    returnTo ? router.replace({ pathname: '/plan/day/[day]', params: returnTo }) : goBack('/supply');
  // A screen pushed on top leaves this one mounted, so the focus check keeps its handler from
  // acting while another is in view.
  useBackButton(useIsFocused() && !!returnTo, leave);

  return (
    <Screen title={program?.title || 'Модуль обеспечения'} subtitle={program?.subtitle} onBack={leave}>
      {content.kind === 'loading' && <Loading text="Загрузка модуля…" />}
      {content.kind === 'failed' && (
        <LoadFailure title="Не удалось открыть модуль" text={content.text} onRetry={supplyProgram.reload} />
      )}
      {program && isGuest && (
        <Notice
          icon="shield-lock-outline"
          title="Заполните профиль до конца"
          text="Чтобы перейти к оплате, завершите профиль и оформление членства."
          action={{ label: 'Продолжить', onPress: () => openMembershipEntry(router, navigation) }}
        />
      )}
      {program && <VolumeCard program={program} />}
      {program && <Options program={program} />}
    </Screen>
  );
}

function Options({ program: { id, category, items } }: { program: SupplyProgram }) {
  // A programme without items is still a loaded one: the volume card stays above this text, and no
  // retry is offered.
  if (items.length === 0) {
    return (
      <EmptyState
        icon="cube-outline"
        title="Подходящих вариантов пока нет"
        text="Мы учитываем ограничения в питании из вашего профиля."
      />
    );
  }
  return (
    <>
      <View style={styles.section}>
        <Icon name={getCategoryIcon(category)} tone="accent" />
        <AppText variant="subheading" role="heading" aria-level={2} style={styles.title}>
          {getSectionTitle(category)}
        </AppText>
      </View>
      <CompactSupplyOptions
        items={items}
        onChoose={(choice) => router.push(getSupplyItemRoute(id, choice))}
      />
    </>
  );
}

const styles = StyleSheet.create({
  section: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  title: { flexShrink: 1 },
});
