/*
 * Shows the ranked trainers with a side panel over them for a trainer's card, the member's own
 * forms, the inbox and the terms. One store, created per mounted `Directory`, holds the list, the
 * open panel and the change that still waits for an answer; the list, the panel's content and the
 * notice above it each subscribe to it. Taps call the store's methods, and the new state then
 * decides what is drawn. Losing access hides the panel's content without unmounting it, so what is
 * open there remains.
 */
import { type ReactNode, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { type ScrollView, StyleSheet, View } from 'react-native';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { BodyScannerVisibility } from '@/ui/bodyMap/useBodyScanner';
import { goBack } from '@/ui/goBack';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { ProfileSidePanel } from '@/ui/ProfileSidePanel';
import { Screen } from '@/ui/Screen';
import { space } from '@/ui/theme';
import { useClosingPanel } from '@/ui/useClosingPanel';
import { useLargeText } from '@/ui/useLargeText';
import { useLasting } from '@/ui/useLasting';
import { useShortScreen } from '@/ui/useShortScreen';
import { createDirectory, type Directory as DirectoryStore, type DirectoryPanel } from './createDirectory';
import { DirectoryFilters } from './DirectoryFilters';
import { DirectoryInbox } from './DirectoryInbox';
import { DirectoryInquiryForm } from './DirectoryInquiryForm';
import { DirectoryOrbit } from './DirectoryOrbit';
import { DirectoryProfileForm } from './DirectoryProfileForm';
import { narrows } from './directoryFilter';
import { DirectorySuccessForm } from './DirectorySuccessForm';
import { OwnActions } from './OwnActions';
import { TrainerPage } from './TrainerPage';
import { TrainerRow } from './TrainerRow';

interface DirectoryProps {
  owner: string;
  /** Whether the screen may be used now. While it may not, all that is open in it stays. */
  isActive: boolean;
  /** Has the access checked. */
  onCheck: () => void;
  /** Why it may not be used, when that is known. */
  accessMessage: string;
  opensInbox: boolean;
  /** An inquiry that the inbox is opened for. */
  inquiry: string;
}

/** A check of the access that is over sooner goes unnoticed. */
export const UNNOTICED_MS = 300;

const TITLES: Record<DirectoryPanel, string> = {
  trainer: 'Карточка тренера',
  profile: 'Моя карточка',
  success: 'Мой результат',
  request: 'Сопровождение',
  inbox: 'Запросы',
  terms: 'Условия раздела',
};

/** The directory of trainers, for one member. Give it a key made of the owner. */
export function Directory({ owner, isActive, onCheck, accessMessage, opensInbox, inquiry }: DirectoryProps) {
  // The initializer runs on the first render only, so a later change of `owner` wouldn't reach the
  // store. That is why the component needs its key.
  const [directory] = useState(() => createDirectory(owner, opensInbox ? 'inbox' : null));
  const state = useSyncExternalStore(directory.subscribe, directory.get);
  const { panel } = state;
  // `panel` decides whether the side panel is open, while title and content follow `shown`, so
  // that they needn't vanish at the moment of closing.
  const { shown, onClosed } = useClosingPanel(panel);
  // Delays just the cover with its text and button. The content below is hidden as soon as
  // `isActive` is false.
  const isCheckNoticed = useLasting(!isActive, UNNOTICED_MS);

  useEffect(() => directory.watch(), [directory]);
  useEffect(() => directory.load(), [directory]);
  // The store already starts on the inbox when `opensInbox` is set. This effect serves a screen
  // that is mounted already: `inquiry` is among the dependencies so that another inquiry opens the
  // inbox again, even if it was closed meanwhile.
  useEffect(() => {
    if (opensInbox) directory.open('inbox');
  }, [directory, opensInbox, inquiry]);
  // Runs on mount too if the screen is active by then, and after that each time access comes back.
  useEffect(() => {
    if (isActive) directory.refresh();
  }, [directory, isActive]);

  return (
    <>
      <BodyScannerVisibility value={panel === null}>
        <TrainerList owner={owner} directory={directory} />
      </BodyScannerVisibility>
      <ProfileSidePanel
        open={panel !== null}
        scroll={false}
        eyebrow="ТРЕНЕРЫ"
        title={shown ? TITLES[shown] : ''}
        onClose={directory.close}
        onClosed={onClosed}
      >
        <View style={styles.page}>
          <View aria-hidden={!isActive} style={[styles.page, !isActive && styles.hidden]}>
            {shown && <EarlierRequest directory={directory} panel={shown} />}
            {shown && (
              <PanelContent
                owner={owner}
                directory={directory}
                panel={shown}
                isInboxActive={isActive && panel === 'inbox' && !state.isChecking}
                inquiry={inquiry}
                onConnected={onCheck}
              />
            )}
          </View>
          {isCheckNoticed && (
            <View style={styles.cover}>
              <AppText tone="soft" centered>
                {accessMessage || 'Проверяем доступ. Черновик карточки сохранён.'}
              </AppText>
              <EditorAction label="Повторить проверку" onPress={onCheck} />
            </View>
          )}
        </View>
      </ProfileSidePanel>
    </>
  );
}

/**
 * A blocked member loses the filters and the text for an empty list, but keeps the actions for
 * their own publications.
 */
function TrainerList({ owner, directory }: { owner: string; directory: DirectoryStore }) {
  const { mine, list, filter, busy, opening, message, pending } = useSyncExternalStore(
    directory.subscribe,
    directory.get,
  );
  // Null both before the list is read and after its last page; either way there is no button for
  // more.
  const next = list?.next_offset ?? null;
  const isBlocked = !!mine?.blocked;
  const scroller = useRef<ScrollView>(null);
  // The lower edge of the filters, where the rows begin: filters at 320 that are 80 high give 400.
  // It stays 0 if they were never laid out.
  const listTop = useRef(0);

  /** The buttons for it stand under the trainers, and the new ones begin far above. */
  async function turnTo(offset: number) {
    await directory.turnTo(offset);
    // Asks the store again, because the `message` of this render dates from before the load. If
    // there is a message now, the scroll position is left alone.
    if (!directory.get().message) scroller.current?.scrollTo({ y: listTop.current, animated: false });
  }

  // The pull-to-refresh spinner is kept for reloading a list that is there. The first load has its
  // own `Loading`, and opening a trainer is marked on the row.
  return (
    <Screen
      scrollRef={scroller}
      title="Рейтинг тренеров"
      onBack={() => goBack('/(tabs)')}
      refresh={{ refreshing: busy && !opening && list !== null, onRefresh: () => directory.load() }}
    >
      <Opening />
      {!!message && (
        <Notice
          kind="warning"
          text={message}
          action={list ? undefined : { label: 'Повторить', onPress: () => directory.load() }}
        />
      )}
      {isBlocked && (
        <AppText tone="soft">
          Тренерский раздел ограничен. Приложение и ваш пай остаются доступны. Свои публикации можно убрать.
        </AppText>
      )}
      {pending && <EditorAction label={CHECK_EARLIER} disabled={busy} onPress={directory.replay} />}
      {mine && <OwnActions mine={mine} directory={directory} />}
      {!isBlocked && (
        <View onLayout={({ nativeEvent: { layout } }) => (listTop.current = layout.y + layout.height)}>
          <DirectoryFilters filter={filter} onChange={directory.applyFilter} />
        </View>
      )}
      {!list && busy && <Loading text="Загружаем тренеров" />}
      {list?.items.length === 0 && !isBlocked && (
        <AppText tone="soft">
          {narrows(filter)
            ? 'По выбранным условиям тренеров не найдено. Попробуйте изменить фильтры.'
            : 'Тренеры ещё не опубликовали карточки. Здесь появятся добровольно опубликованные профили.'}
        </AppText>
      )}
      {list?.items.map((trainer) => (
        <TrainerRow
          key={trainer.trainer_id}
          owner={owner}
          trainer={trainer}
          disabled={busy}
          isOpening={trainer.trainer_id === opening}
          onPress={() => directory.openTrainer(trainer.trainer_id)}
        />
      ))}
      {next !== null && (
        <EditorAction label="Следующие тренеры" disabled={busy} onPress={() => void turnTo(next)} />
      )}
      <EditorAction
        variant="quiet"
        label="К началу рейтинга"
        disabled={busy}
        onPress={() => void turnTo(0)}
      />
      <AppText variant="small" tone="muted">
        Тренеры работают самостоятельно. Сопровождение и финансовые условия согласуются вне Velmo.
      </AppText>
      <EditorAction variant="quiet" label="Условия раздела" onPress={() => directory.open('terms')} />
    </Screen>
  );
}

/** On a low phone, and with large text, the trainers need the emblem's room. */
function Opening() {
  // The array makes both hooks run on every render. With `||`, a true first one would skip the
  // second and break React's rule that hooks are called in a fixed order.
  const isTight = [useShortScreen(), useLargeText()].includes(true);
  return (
    <View style={styles.opening}>
      <View style={styles.words}>
        <AppText variant="subheading" role="heading" aria-level={2}>
          Найдите своего тренера
        </AppText>
        <AppText variant="small" tone="muted">
          Отзывы реальных подопечных · результаты, которыми они решили поделиться
        </AppText>
      </View>
      {!isTight && <DirectoryOrbit />}
    </View>
  );
}

const CHECK_EARLIER = 'Проверить предыдущий запрос';

interface EarlierRequestProps {
  directory: DirectoryStore;
  panel: DirectoryPanel;
}

/** Until it is settled, no other change can be sent: the way out stands over the form that was refused. */
function EarlierRequest({ directory, panel }: EarlierRequestProps) {
  const { pending, busy, isChecking, message } = useSyncExternalStore(directory.subscribe, directory.get);
  // The trainer and terms panels don't get this block. With "/profile" pending, it is missing from
  // the profile panel but appears over the success form.
  const sends = panel === 'request' || panel === 'success' || panel === 'inbox' || panel === 'profile';
  // A card that waits is checked by its own form.
  if (!pending || !sends || (panel === 'profile' && pending === '/profile')) return null;
  // `busy` blocks the button during any work of the store that sets it, while `isChecking` marks
  // the button itself as working.
  return (
    <View style={styles.earlier}>
      {!!message && <Notice kind="warning" text={message} />}
      <EditorAction label={CHECK_EARLIER} busy={isChecking} disabled={busy} onPress={directory.replay} />
    </View>
  );
}

interface PanelContentProps {
  owner: string;
  directory: DirectoryStore;
  panel: DirectoryPanel;
  /**
   * True only while access holds, the inbox is the open panel and no check of an earlier request
   * runs. An inbox that is merely sliding away is therefore inactive.
   */
  isInboxActive: boolean;
  inquiry: string;
  /**
   * Wired to the access check of the whole screen, so a new connection has the member's access
   * looked up again.
   */
  onConnected: () => void;
}

/**
 * Picks the content for one panel and ties its callbacks to the store. Where a panel needs `mine`
 * or `trainer`, it stays empty until the store has that record.
 */
function PanelContent({
  owner,
  directory,
  panel,
  isInboxActive,
  inquiry,
  onConnected,
}: PanelContentProps): ReactNode {
  const { mine, trainer, success, busy, message, pending } = useSyncExternalStore(
    directory.subscribe,
    directory.get,
  );
  switch (panel) {
    // The key gives another trainer a fresh page. Paging through the results opens the same
    // trainer at a new offset, so the key stays and the page isn't remounted.
    case 'trainer':
      return (
        trainer && (
          <TrainerPage
            key={trainer.profile.trainer_id}
            owner={owner}
            page={trainer}
            busy={busy}
            message={message}
            onAsk={() => directory.open('request')}
            onConnected={onConnected}
            onReviewed={() => directory.load()}
            onShowResults={(offset) => directory.openTrainer(trainer.profile.trainer_id, offset)}
          />
        )
      );
    // There is no `isWaiting` here, unlike in the other forms: a pending card is looked after by
    // the form itself, and `EarlierRequest` steps aside for it.
    case 'profile':
      return (
        mine && (
          <DirectoryProfileForm
            owner={owner}
            mine={mine}
            onSaved={(change) => directory.finish(panel, null, change)}
            onInbox={() => directory.open('inbox')}
          />
        )
      );
    // Keyed by publication, so the fields of one result don't carry over into another; "new"
    // stands for a result without a publication yet.
    case 'success':
      return (
        mine && (
          <DirectorySuccessForm
            key={success?.publication_id ?? 'new'}
            owner={owner}
            mine={mine}
            success={success}
            isWaiting={pending === '/success'}
            onSaved={(change) => directory.finish(panel, null, change)}
          />
        )
      );
    // The paths are compared whole: "/inquiries" means that this form's request waits, while
    // "/inquiries/action" concerns the inbox. After sending, `finish` gets 'inbox' where the other
    // forms pass null.
    case 'request':
      return (
        trainer && (
          <DirectoryInquiryForm
            owner={owner}
            trainerId={trainer.profile.trainer_id}
            terms={trainer.terms}
            isWaiting={pending === '/inquiries'}
            onSaved={() => directory.finish(panel, 'inbox')}
          />
        )
      );
    // The inbox reports its count back to the store through `onCount`, which is how the rest of
    // the screen can learn of it.
    case 'inbox':
      return (
        <DirectoryInbox
          owner={owner}
          active={isInboxActive}
          isWaiting={pending === '/inquiries/action'}
          selected={inquiry}
          onCount={directory.setPendingCount}
        />
      );
    // The fallback text covers both a missing `mine` and empty terms.
    case 'terms':
      return (
        <Body bottomInset={0}>
          <AppText selectable tone="soft" style={styles.terms}>
            {mine?.terms || 'Не удалось загрузить условия. Обновите экран.'}
          </AppText>
        </Body>
      );
  }
}

/**
 * `hidden` uses opacity and blocks touches instead of removing the view, since unmounting would
 * discard the state of the forms. `cover` lies over the same area, so the page keeps its layout
 * beneath it.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  hidden: { opacity: 0, pointerEvents: 'none' },
  cover: {
    ...StyleSheet.absoluteFill,
    justifyContent: 'center',
    gap: space.lg,
    padding: space.xl,
  },
  earlier: { gap: space.sm, paddingHorizontal: space.lg, paddingVertical: space.sm },
  opening: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  words: { flex: 1, gap: space.xxs },
  terms: { lineHeight: 24 },
});
