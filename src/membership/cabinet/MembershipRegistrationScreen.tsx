import { router, useNavigation } from 'expo-router';
import { useState, useSyncExternalStore } from 'react';
import { clock } from '@/lib/clock';
import { memberTurn } from '@/lib/session/memberTurn';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { DocumentReader } from '@/ui/DocumentReader';
import { goBack } from '@/ui/goBack';
import { Loading } from '@/ui/Loading';
import { RefreshFailure } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { useMemberTurn } from '@/ui/useMemberTurn';
import { useOnFocus } from '@/ui/useOnFocus';
import { useLegalBundle } from '../useLegalBundle';
import { ApplicationView, SendApplicationButton } from './ApplicationView';
import type { CabinetWays } from './cabinetApplication';
import { hasMemberAccess, isPersonUnknown, viewOf } from './cabinetData';
import type { CabinetProps } from './cabinetProps';
import { type Cabinet, createCabinet } from './createCabinet';
import { HeroCard } from './HeroCard';
import { MemberView } from './MemberView';
import { ApplicantPhoneCard } from './PhoneCard';
import { Section } from './Section';
import { ExcludedView, PendingView, RejectedView } from './StandingViews';

const PERSONAL_DATA = {
  pathname: '/(tabs)/profile',
  params: { focus: 'registration', reason: 'membership' },
} as const;

const leave = () => goBack('/(tabs)/profile');

const waysFrom = (screen: { isFocused(): boolean }): CabinetWays => ({
  openPersonalData: () => router.push(PERSONAL_DATA),
  leaveForProfile: () => router.dismissTo('/(tabs)/profile'),
  startAfresh(pathname) {
    // Whoever has left before the answer came stays where they went.
    if (screen.isFocused()) router.replace({ pathname, params: { reload: clock.now() } });
  },
});

export function MembershipRegistrationScreen() {
  const turn = useMemberTurn();
  const [turnAtFocus, setTurnAtFocus] = useState(turn);
  useOnFocus(() => setTurnAtFocus(memberTurn.get()));
  // When a session ends or an account is deleted, the shell leads away. A redirect from here would cross it.
  return turn === turnAtFocus ? <MemberCabinet key={turn} /> : <Screen title="Членство" onBack={leave} />;
}

function MemberCabinet() {
  const navigation = useNavigation();
  const [cabinet] = useState(() => createCabinet(waysFrom(navigation)));
  const state = useSyncExternalStore(cabinet.data.subscribe, cabinet.data.get);
  const [refreshing, setRefreshing] = useState(false);
  useOnFocus(cabinet.data.load);
  useLegalBundle(cabinet.bundle);

  async function onRefresh() {
    setRefreshing(true);
    await cabinet.data.load();
    setRefreshing(false);
  }

  if (!state.loading && !hasMemberAccess(state)) return <LeadToApplication />;
  // What the phone knows is read first, or every member would be taken for an applicant for a moment.
  if (!state.userId) return <Screen title="Членство" onBack={leave} />;

  const view = viewOf(state);
  const props = { cabinet, state };
  return (
    <Screen title="Членство" onBack={leave} refresh={{ refreshing, onRefresh }} footer={mainAction(props)}>
      <HeroCard state={state} />
      {state.offline && (
        <RefreshFailure
          text={
            isPersonUnknown(state) ? 'Личные данные не загрузились.' : 'Показаны последние известные данные.'
          }
          retrying={refreshing}
          onRetry={onRefresh}
        />
      )}
      {view !== 'member' && <ApplicantPhoneCard {...props} />}
      {view !== 'member' && view !== 'pending' && (
        <Section
          title="Заполните поля для регистрации"
          subtitle="Эти данные будут использованы для подачи заявки на регистрацию."
        />
      )}
      {view === 'loading' && (
        <Card>
          <Loading text="Загружаем данные профиля…" />
        </Card>
      )}
      {view === 'member' && <MemberView {...props} />}
      {view === 'pending' && <PendingView state={state} />}
      {view === 'excluded' && <ExcludedView state={state} />}
      {view === 'rejected' && <RejectedView state={state} />}
      {view === 'application' && <ApplicationView {...props} />}
      <Reader reader={cabinet.reader} />
    </Screen>
  );
}

function mainAction({ cabinet, state }: CabinetProps) {
  const view = viewOf(state);
  if (view === 'application') return <SendApplicationButton cabinet={cabinet} state={state} />;
  if (view === 'rejected')
    return <Button label="Заполнить заявку заново" onPress={cabinet.application.startReapplication} />;
  if (!state.editing) return null;
  const saving = state.busy === 'profile';
  return (
    <Button
      label={saving ? 'Сохраняем изменения…' : 'Сохранить изменения'}
      busy={saving}
      disabled={!!state.busy}
      onPress={cabinet.editing.saveMemberProfileChanges}
    />
  );
}

function Reader({ reader }: Pick<Cabinet, 'reader'>) {
  const { open, title, content } = useSyncExternalStore(reader.subscribe, reader.get);
  return (
    <DocumentReader
      selectable
      open={open}
      title={title}
      text={content ?? ''}
      placeholder={content === null && <Loading text="Загружаем текст заявления…" />}
      onClose={reader.close}
    />
  );
}

function LeadToApplication() {
  useOnFocus(() => router.dismissTo(PERSONAL_DATA));
  return (
    <Screen>
      <Loading text="Открываем заявление в профиле…" />
    </Screen>
  );
}
