/*
 * Shows where a member stands in the trainer programme and takes each change of role through a
 * confirmation card. The record decides which buttons are offered; a press sets `action`, the card
 * gathers consent or a code, and `confirm` hands a command builder to `createRoleChange`, which
 * sends the new command or the one still waiting. While a command has no answer, its retry card
 * takes the place of both the buttons and the confirmation. The panel never alters the record
 * itself: a confirmed one goes to `onSaved`, and `onRefresh` asks the host to read it again.
 */
import { useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { type LayoutChangeEvent, type ScrollView, StyleSheet, View } from 'react-native';
import { programTermsMessages } from '@/coaching/clients/programTermsMessages';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorInput } from '@/coaching/kit/EditorInput';
import type { CoachingRole } from '@/coaching/mode/coachingRole';
import type { RoleCommand } from '@/coaching/transport/ownCoaching';
import { crypto } from '@/platform/crypto';
import { reducedMotion } from '@/platform/reducedMotion';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { Card } from '@/ui/Card';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { useBackButton } from '@/ui/useBackButton';
import { useLatest } from '@/ui/useLatest';
import { NativeTrainerReviews } from '../reviews/NativeTrainerReviews';
import { createRoleChange } from './createRoleChange';
import { NativeParticipationConsent } from './NativeParticipationConsent';
import { NativeProgramTerms } from './NativeProgramTerms';

type Action = RoleCommand['action'];

/**
 * `satisfies` makes the compiler ask for a label as soon as `RoleCommand` gains an action. The
 * same text names the button and the title of its card.
 */
const LABELS = {
  activate: 'Стать тренером',
  connect: 'Подключиться к тренеру',
  close: 'Перестать быть тренером',
  disconnect: 'Завершить сопровождение',
} satisfies Record<Action, string>;

/**
 * Only the two actions that end something have an entry; the card leaves the paragraph out for the
 * others.
 */
const CONSEQUENCES: Partial<Record<Action, string>> = {
  close:
    'Связи с подопечными прекратятся. Администратор получит заявку на сверку остатка тренерского счёта. Личные бонусы и льготы сохранятся.',
  disconnect: 'Тренер больше не сможет вести ваше сопровождение.',
};

/**
 * Applies to the text as typed, so spaces that are trimmed later count towards it.
 */
const LONGEST_CODE = 64;

interface NativeRolePanelProps {
  data: CoachingRole;
  /** With the record as it is after a confirmed change. */
  onSaved: (role: CoachingRole) => void;
  /** The record on the screen is no longer true. */
  onRefresh: () => void;
  /**
   * Read at mount only, like `initialAction`: changing either later has no effect on a panel
   * already on the screen.
   */
  initiallyOpen?: boolean;
  /** The one whose confirmation is open at once. */
  initialAction?: Action;
}

/** Where a member joins or leaves the trainer programme, or their trainer. It scrolls by itself. */
export function NativeRolePanel({
  data,
  onSaved,
  onRefresh,
  initiallyOpen = false,
  initialAction,
}: NativeRolePanelProps) {
  const { user_id: owner, trainer_id: trainerId } = data;
  const change = useRoleChange(owner, { onSaved, onRefresh });
  const { pending, isReady, isBusy, message } = change;
  const [isExpanded, setExpanded] = useState(initiallyOpen);
  const [action, setAction] = useState<Action | null>(initialAction ?? null);
  const [hasConsent, setConsent] = useState(false);
  // The draft lives beside `action`, not in the card. Cancelling with `Не менять` therefore keeps
  // the typed code, and only a confirmed change calls `forget`.
  const { form, change: type, forget } = useKeptForm({ owner, object: 'role', revision: 0 }, { code: '' });
  const isTrainer = data.trainer_status === 'active';
  /** Whoever stands outside has come to read on. */
  const isShown = isExpanded || (!isTrainer && !trainerId);
  // Holds back `activate` alone; connecting to a trainer goes ahead. The button is freed when a
  // record arrives that no longer requires the terms, which is why accepting them calls
  // `onRefresh`.
  const isHeldByTerms = action === 'activate' && !!data.program_terms?.required;
  // While a command is on its way the card stays open, so its outcome still has a place to appear.
  // Otherwise going back closes the card, not the whole panel.
  useBackButton(action !== null, () => isBusy || setAction(null));
  const scroller = useRef<ScrollView>(null);
  // Layout is reported again whenever the card changes height, for instance when a message
  // appears. Without this flag each such change would scroll the sheet under the member's hands.
  const isRevealed = useRef(false);

  // Starts every confirmation afresh. Consent ticked for one action must not count for another,
  // and the card, keyed by its action, has to be scrolled to again.
  function choose(next: Action) {
    isRevealed.current = false;
    setConsent(false);
    setAction(next);
    change.clearMessage();
  }

  /** The confirmation opens under a button that may be the last thing in sight. */
  function reveal({ nativeEvent }: LayoutChangeEvent) {
    if (isRevealed.current) return;
    isRevealed.current = true;
    scroller.current?.scrollTo({ y: nativeEvent.layout.y - space.sm, animated: !reducedMotion.get() });
  }

  // On `false` the card, the code and the consent all stay, so the member can correct and repeat.
  // From the retry card `action` may be null; then there is no builder, and the pending command
  // goes out as it was.
  async function confirm() {
    // A builder is passed, not a command, because the slot has to be checked first. The request id
    // is made only if nothing else is waiting.
    if (!(await change.confirm(action && (() => commandOf(action, data, form.code))))) return;
    setAction(null);
    forget();
  }

  // Beside the button that was pressed, which may be far down the sheet.
  const outcome = !!message && (
    <AppText tone="soft" aria-live="polite">
      {message}
    </AppText>
  );

  // `outcome` has exactly one place at a time: the retry card while a command is pending, the
  // confirmation card while an action is chosen, and the foot of the panel otherwise. A success
  // clears both, so its message lands at the foot. The reviews are keyed by owner and trainer, so
  // a change of trainer starts them anew; a trainer without a trainer of their own, say `u1`, gets
  // the key `u1 u1`.
  return (
    <Body bottomInset={0} scrollRef={scroller}>
      <Tappable aria-expanded={isShown} onPress={() => setExpanded(!isExpanded)}>
        <AppText variant="subheading">{`${titleOf(data)} ${isShown ? '▾' : '▸'}`}</AppText>
        {isTrainer && (
          <AppText variant="small" tone="accent">
            Как подключить подопечного?
          </AppText>
        )}
      </Tappable>
      {isShown && (
        <>
          {!trainerId && data.program_terms && (
            <NativeProgramTerms
              key={owner}
              owner={owner}
              summary={data.program_terms}
              onAccepted={onRefresh}
            />
          )}
          {isTrainer && !!data.code && <TrainerCode code={data.code} />}
          {(trainerId || data.trainer_status !== 'none') && (
            <NativeTrainerReviews
              key={`${owner} ${trainerId ?? owner}`}
              owner={owner}
              trainer={trainerId ?? owner}
            />
          )}
          {!!data.activation_blocked && (
            <AppText tone="soft">Повторное вступление ограничено администратором.</AppText>
          )}
          {/* From the start, though not to be pressed yet: the sheet mustn't grow under a finger. */}
          {!pending &&
            actionsOf(data).map((each) => (
              <EditorAction
                key={each}
                variant={each === 'close' || each === 'disconnect' ? 'danger' : 'secondary'}
                label={LABELS[each]}
                disabled={!isReady || isBusy}
                onPress={() => choose(each)}
              />
            ))}
        </>
      )}
      {!pending && !action && outcome}
      {pending && (
        <Card title={LABELS[pending.action]}>
          {outcome}
          <EditorAction
            variant="primary"
            label="Проверить то же действие"
            busy={isBusy}
            onPress={() => void confirm()}
          />
        </Card>
      )}
      {action && !pending && (
        <View key={action} onLayout={reveal}>
          <Card title={LABELS[action]}>
            {!!CONSEQUENCES[action] && <AppText tone="soft">{CONSEQUENCES[action]}</AppText>}
            {action === 'connect' && (
              <EditorInput
                label="Код тренера"
                autoCapitalize="characters"
                autoCorrect={false}
                maxLength={LONGEST_CODE}
                value={form.code}
                onChange={(code) => type({ code })}
                disabled={isBusy}
              />
            )}
            {needsConsent(action) && (
              <NativeParticipationConsent
                text={data.consent_text}
                checked={hasConsent}
                onChange={setConsent}
                disabled={isBusy}
              />
            )}
            {isHeldByTerms && (
              <AppText variant="small" tone="warning">
                {programTermsMessages.get('coaching_program_terms_required')}
              </AppText>
            )}
            {outcome}
            <EditorAction
              variant="primary"
              label="Подтвердить"
              busy={isBusy}
              disabled={
                !isReady ||
                (needsConsent(action) && !hasConsent) ||
                isHeldByTerms ||
                (action === 'connect' && !form.code.trim())
              }
              onPress={() => void confirm()}
            />
            <EditorAction
              variant="quiet"
              label="Не менять"
              disabled={isBusy}
              onPress={() => setAction(null)}
            />
          </Card>
        </View>
      )}
    </Body>
  );
}

function useRoleChange(owner: string, host: Pick<NativeRolePanelProps, 'onSaved' | 'onRefresh'>) {
  // The dashboard passes new functions on each render. Used directly in the memo below, they would
  // replace the store every time and lose the pending command and the message.
  const onSaved = useLatest(host.onSaved);
  const onRefresh = useLatest(host.onRefresh);
  // Another owner gets another store, which starts with `isReady` false, so one member's pending
  // command isn't shown to the next.
  const change = useMemo(() => createRoleChange(owner, { onSaved, onRefresh }), [owner, onSaved, onRefresh]);
  // Opening reads the slot, and the buttons stay disabled until that succeeds. After the cleanup a
  // late answer changes nothing here and calls neither callback.
  useEffect(() => change.open(), [change]);
  const state = useSyncExternalStore(change.subscribe, change.get);
  return { ...state, confirm: change.confirm, clearMessage: change.clearMessage };
}

/** What a new ward enters, in letters that can be read out across a gym. */
function TrainerCode({ code }: { code: string }) {
  return (
    <Card contentStyle={styles.code}>
      <AppText variant="small" tone="soft" centered>
        Передайте код вашему подопечному
      </AppText>
      <AppText variant="title" tone="accent" selectable>
        {code}
      </AppText>
    </Card>
  );
}

/**
 * Decides three things together: whether the checkbox is shown, whether the button waits for it,
 * and whether the command carries `consent_version`.
 */
const needsConsent = (action: Action) => action === 'activate' || action === 'connect';

/**
 * Every call makes a new request id, so it must not be used for a retry. Connecting with `
 * VELMO-38 ` sends the code `VELMO-38` and the consent version; `close` sends neither field.
 */
const commandOf = (
  action: Action,
  { revision, consent_version }: CoachingRole,
  code: string,
): RoleCommand => ({
  request_id: crypto.randomUuid(),
  base_revision: revision,
  action,
  ...(needsConsent(action) && { consent_version }),
  ...(action === 'connect' && { code: code.trim() }),
});

/**
 * A link to a trainer outranks the status, so the status is looked at only for members without
 * one.
 */
function titleOf({ trainer_id, trainer_status }: CoachingRole): string {
  if (trainer_id) return 'Вы подключены к тренеру';
  if (trainer_status === 'active') return 'Вы тренер';
  return trainer_status === 'suspended' ? 'Участие приостановлено' : 'Тренерская программа';
}

/**
 * A ward can only leave, and an active or suspended trainer can only close. Anyone else may
 * connect, while `activate` is offered only if it isn't blocked: status `none` gives both, `none`
 * with a block gives `connect` alone.
 */
function actionsOf({ trainer_id, trainer_status, activation_blocked }: CoachingRole): Action[] {
  if (trainer_id) return ['disconnect'];
  if (trainer_status === 'active' || trainer_status === 'suspended') return ['close'];
  return activation_blocked ? ['connect'] : ['activate', 'connect'];
}

const styles = StyleSheet.create({
  code: { alignItems: 'center', gap: space.xs },
});
