import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import { useQueuedCommand } from '@/coaching/commands/useQueuedCommand';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { AppText } from '@/ui/AppText';
import { IconButton } from '@/ui/IconButton';
import { ProfileSidePanel } from '@/ui/ProfileSidePanel';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useBackButton } from '@/ui/useBackButton';
import { useLargeText } from '@/ui/useLargeText';
import {
  isReason,
  REASON_LENGTH,
  terminationCommand,
  wardTerminationDelivery,
} from './wardTerminationDelivery';

interface NativeWardTerminationProps {
  /** The trainer. */
  owner: string;
  /** Give the element a key made of it. */
  ward: string;
  /** Of the relationship, as the trainer sees it. */
  revision: number;
  onRemoved: () => void;
}

export const trainerTerminationExplanation =
  'Вы потеряете доступ к данным подопечного. История тренировок и результаты сохранятся. Будущие записи этого подопечного к вам в календаре будут отменены. Подопечному будет отправлено уведомление.';

/** The way to end the coaching of a ward, out of reach of a careless tap. */
export function NativeWardTermination({ owner, ward, revision, onRemoved }: NativeWardTerminationProps) {
  const { pending, ready, busy, message, submit } = useQueuedCommand(owner, wardTerminationDelivery, ward);
  const { form, change, forget } = useKeptForm({ owner, object: `end ${ward}`, revision }, { reason: '' });
  const [isMenuOpen, setMenuOpen] = useState(false);
  /** Null until the trainer decides: an end that waits for its answer then opens by itself. */
  const [wantsPanel, setWantsPanel] = useState<boolean | null>(null);
  const reason = pending?.reason ?? form.reason;
  const largeText = useLargeText();
  useBackButton(isMenuOpen, () => setMenuOpen(false));

  async function confirm() {
    // Should the service refuse what had waited, its words are still there.
    change({ reason });
    if (!(await submit(pending ?? terminationCommand(revision, reason)))) return;
    forget();
    onRemoved();
  }

  function openPanel() {
    setMenuOpen(false);
    setWantsPanel(true);
  }

  const wayBack = (
    <EditorAction
      variant="quiet"
      label="Вернуться к подопечному"
      disabled={busy}
      onPress={() => setWantsPanel(false)}
    />
  );

  return (
    <View>
      <IconButton
        icon="dots-horizontal"
        label="Действия с подопечным"
        aria-expanded={isMenuOpen}
        onPress={() => setMenuOpen(!isMenuOpen)}
      />
      {isMenuOpen && (
        <View style={styles.menu}>
          <Tappable onPress={openPanel} style={styles.item} pressedStyle={styles.pressed}>
            <AppText variant="bodyStrong" tone="danger">
              Завершить сопровождение
            </AppText>
          </Tappable>
        </View>
      )}
      <ProfileSidePanel
        open={wantsPanel ?? pending !== null}
        title="Завершить сопровождение"
        eyebrow="ПОДОПЕЧНЫЙ"
        onClose={() => busy || setWantsPanel(false)}
        footer={
          <>
            <EditorAction
              variant="danger"
              label={pending ? 'Проверить завершение' : 'Подтвердить завершение'}
              busy={busy}
              disabled={!ready || !isReason(reason)}
              onPress={() => void confirm()}
            />
            {!largeText && wayBack}
          </>
        }
      >
        <AppText tone="soft">{trainerTerminationExplanation}</AppText>
        <EditorInput
          label="Причина завершения"
          multiline
          maxLength={REASON_LENGTH}
          value={reason}
          onChange={(text) => change({ reason: text })}
          disabled={busy || pending !== null}
        />
        {!!message && (
          <AppText tone="warning" aria-live="polite">
            {message}
          </AppText>
        )}
        {pending && (
          <AppText variant="small" tone="muted">
            Результат предыдущего запроса не подтверждён. Проверим то же действие без повторного завершения.
          </AppText>
        )}
        {largeText && wayBack}
      </ProfileSidePanel>
    </View>
  );
}

const styles = StyleSheet.create({
  menu: {
    position: 'absolute',
    top: '100%',
    right: 0,
    width: 256,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.accent,
    backgroundColor: surfaces.raised,
  },
  item: { paddingHorizontal: space.lg, paddingVertical: space.sm },
  pressed: { backgroundColor: surfaces.selected },
});
