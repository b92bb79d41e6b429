/*
 * Collects a contact, a message and an acceptance of the terms, and sends them to a trainer as a
 * new inquiry. The fields live in a kept form tied to the owner and trainer, while the acceptance
 * lasts only as long as the component is mounted. ask sends the trimmed fields through
 * useDirectorySend, which also supplies the busy flag and the failure message. The parent hears of
 * it only once the sending has succeeded.
 */
import { useState } from 'react';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { Checkbox } from '@/ui/Checkbox';
import { ContactFields } from './ContactFields';
import { directoryForm } from './directoryForm';
import type { ContactChannel } from './directoryRecords';
import { FormFooter } from './FormFooter';
import { useDirectorySend } from './useDirectorySend';

interface DirectoryInquiryFormProps {
  owner: string;
  trainerId: string;
  /**
   * The wording shown above the checkbox. The version sent along with the acceptance is a constant
   * in ask, so the two are changed in separate places.
   */
  terms: string;
  /** An inquiry has got no answer: what it says can't be changed any more. */
  isWaiting: boolean;
  onSaved: () => void;
}

interface Inquiry {
  channel: ContactChannel;
  contact: string;
  message: string;
}

const EMPTY: Inquiry = { channel: 'telegram', contact: '', message: '' };
/**
 * Keyed by channel, so each label shows the form of contact that suits it.
 */
const CONTACTS = { telegram: 'Telegram: @username', whatsapp: 'WhatsApp: +79991234567' };

/** With it a member asks a trainer to coach them. */
export function DirectoryInquiryForm({
  owner,
  trainerId,
  terms,
  isWaiting,
  onSaved,
}: DirectoryInquiryFormProps) {
  // The 0 matches the base_revision that ask sends: an inquiry starts from nothing and has no
  // earlier revision.
  const { form, change } = useKeptForm(directoryForm(owner, '/inquiries', trainerId, 0), EMPTY);
  const [isAccepted, setAccepted] = useState(false);
  const { busy, message, send } = useDirectorySend(owner, 'Не удалось отправить.');
  // Locks the fields but neither the checkbox nor the button. A waiting inquiry can thus be sent
  // again with its contents as they were, once the terms are accepted.
  const isLocked = busy || isWaiting;

  async function ask() {
    const isSent = await send('/inquiries', {
      request_id: crypto.randomUuid(),
      base_revision: 0,
      inquiry_id: crypto.randomUuid(),
      trainer_id: trainerId,
      channel: form.channel,
      contact: form.contact.trim(),
      message: form.message.trim(),
      terms_version: 'trainer_directory_v1',
    });
    // After a failure the member stays on the form, with the message in its footer.
    if (isSent) onSaved();
  }

  return (
    <Body
      bottomInset={0}
      footer={
        <FormFooter message={message}>
          <EditorAction
            variant="primary"
            label="Отправить запрос"
            busy={busy}
            disabled={!isAccepted || !form.contact.trim()}
            onPress={() => void ask()}
          />
        </FormFooter>
      }
    >
      <AppText variant="subheading" role="heading" aria-level={2}>
        Запрос на сопровождение
      </AppText>
      <AppText variant="small" tone="muted">
        Передадим контакт выбранному тренеру. Условия и стоимость вы согласуете лично.
      </AppText>
      <ContactFields
        channel={form.channel}
        contact={form.contact}
        labels={CONTACTS}
        disabled={isLocked}
        onChange={change}
      />
      <EditorInput
        multiline
        label="Цель и пожелания"
        maxLength={1500}
        value={form.message}
        disabled={isLocked}
        onChange={(text) => change({ message: text })}
      />
      <AppText variant="small" tone="muted">
        {terms}
      </AppText>
      <Checkbox
        label="Принимаю условия и разрешаю передать мой контакт этому тренеру."
        checked={isAccepted}
        onChange={setAccepted}
      />
    </Body>
  );
}
