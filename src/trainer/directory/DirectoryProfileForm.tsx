/*
 * Lets a trainer edit, publish and withdraw their public card. The form object from
 * createProfileForm holds the card and its progress, and the fields write to it through change.
 * The component itself keeps just two flags, for a running upload and for the accepted terms. Both
 * buttons go through send, which passes a confirmed change on to the parent.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { Checkbox } from '@/ui/Checkbox';
import { createProfileForm } from './createProfileForm';
import { MOST_BIO_CHARS, MOST_NAME_CHARS } from './directoryDraftStore';
import { DirectoryPhotoPicker } from './DirectoryPhotoPicker';
import type { DirectoryMine } from './directoryRecords';
import { FormFooter } from './FormFooter';
import type { ConfirmedChange } from './mutateDirectory';

interface DirectoryProfileFormProps {
  owner: string;
  mine: DirectoryMine;
  onSaved: (change: ConfirmedChange) => void;
  onInbox: () => void;
}

/** The card by which members find a trainer. */
export function DirectoryProfileForm({ owner, mine, onSaved, onInbox }: DirectoryProfileFormProps) {
  // Built once per mount from the first mine. Newer values of mine still count below, for the
  // blocked and active checks and as an argument of each send.
  const [form] = useState(() => createProfileForm(owner, mine));
  // Whatever open returns becomes the effect's cleanup, so it has to be a function or undefined.
  useEffect(() => form.open(), [form]);
  const { card, isReady, isChecking, isSending, message } = useSyncExternalStore(form.subscribe, form.get);
  const [isUploading, setUploading] = useState(false);
  const [isAccepted, setAccepted] = useState(false);
  // Fields stay locked until the form is ready, and again while a save is under way or its outcome
  // is still to be checked, so the card can't drift from what was sent.
  const isLocked = !isReady || isSending || isChecking;
  // Needed for publishing only. A trainer who is blocked or inactive can still withdraw a
  // published card, since that button doesn't look at this.
  const mayPublish = isAccepted && !!card.name.trim() && !mine.blocked && mine.trainer_active;

  async function send(published: boolean) {
    // During an upload the new avatar is not in the card yet, so sending now would save the card
    // without it. Both that case and an unconfirmed send give nothing to report.
    const change = isUploading ? null : await form.send(published, mine);
    if (change) onSaved(change);
  }

  // The main button has two roles. While an earlier save is being checked, it works without the
  // box ticked or a name filled in; otherwise it needs mayPublish. The button for withdrawing is
  // hidden during such a check, so only one way forward is offered.
  return (
    <Body
      bottomInset={0}
      footer={
        <FormFooter message={message}>
          <EditorAction
            variant="primary"
            label={labelOf({ isChecking, isSending })}
            busy={isSending}
            disabled={!isReady || isUploading || (!isChecking && !mayPublish)}
            onPress={() => void send(true)}
          />
        </FormFooter>
      }
    >
      <AppText variant="subheading" role="heading" aria-level={2}>
        Моя карточка тренера
      </AppText>
      {mine.trainer_active && (
        <EditorAction
          label={'Входящие запросы на сопровождение\u00A0↗'}
          badge={mine.pending_inquiries}
          onPress={onInbox}
        />
      )}
      {isReady && (
        <DirectoryPhotoPicker
          owner={owner}
          label="Аватар или фотография"
          id={card.avatar}
          disabled={isLocked}
          onChange={(avatar) => form.change({ avatar })}
          onBusy={setUploading}
        />
      )}
      <EditorInput
        label="Публичное имя"
        value={card.name}
        maxLength={MOST_NAME_CHARS}
        disabled={isLocked}
        onChange={(name) => form.change({ name })}
      />
      <EditorInput
        multiline
        label="Специализация и подход"
        value={card.bio}
        maxLength={MOST_BIO_CHARS}
        disabled={isLocked}
        onChange={(bio) => form.change({ bio })}
      />
      <AppText variant="small" tone="muted">
        {mine.terms}
      </AppText>
      <Checkbox
        label="Принимаю условия раздела и публикую эту карточку для пользователей площадки."
        checked={isAccepted}
        onChange={setAccepted}
      />
      {mine.profile?.published && !isChecking && (
        <EditorAction
          variant="quiet"
          label="Снять карточку с публикации"
          disabled={!isReady || isSending || isUploading}
          onPress={() => void send(false)}
        />
      )}
    </Body>
  );
}

/**
 * Checking takes precedence: with both flags set, the label is the one for checking, not the one
 * for saving.
 */
function labelOf({ isChecking, isSending }: { isChecking: boolean; isSending: boolean }) {
  if (isChecking) return 'Проверить сохранение карточки';
  return isSending ? 'Сохраняем карточку…' : 'Опубликовать карточку';
}
