/*
 * Renders the trainer's answer to an inquiry, first as one button and, once pressed, as a card
 * with terms, a contact and the choice to attach the code. What is typed and whether the card is
 * open sit together in the kept form of the given place, so both come from the same record.
 * Sending hands trimmed values to the parent through onSend; the parent reports progress back
 * through busy and isWaiting.
 */
import { useState } from 'react';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import type { FormPlace } from '@/coaching/commands/keptForms';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Checkbox } from '@/ui/Checkbox';
import { ContactFields } from './ContactFields';
import type { ContactChannel } from './directoryRecords';

export interface InquiryReply {
  message: string;
  channel: ContactChannel;
  contact: string;
  /** The service then adds the trainer's code. */
  include_code: boolean;
}

interface DirectoryReplyProps {
  /** Of the inquiry that is answered. */
  place: FormPlace;
  busy: boolean;
  /** An answer to a request has got no answer itself: it can't be changed any more. */
  isWaiting: boolean;
  onSend: (reply: InquiryReply) => void;
}

/**
 * isOpen is kept beside the reply's own fields, so an opened card and its draft come back
 * together.
 */
const NEW: InquiryReply & { isOpen: boolean } = {
  isOpen: false,
  message: '',
  channel: 'telegram',
  contact: '',
  include_code: true,
};
const CONTACTS = { telegram: 'Контакт @username', whatsapp: 'Телефон +79991234567' };

/** A trainer's offer to somebody who has asked. */
export function DirectoryReply({ place, busy, isWaiting, onSend }: DirectoryReplyProps) {
  const { form, change } = useKeptForm(place, NEW);
  /** One that was left open must not take the focus when the member comes back. */
  const [isJustOpened, setJustOpened] = useState(false);
  // Takes isOpen out, so that what goes to onSend holds the fields of InquiryReply and nothing of
  // the card's own state.
  const { isOpen, ...reply } = form;
  // Locks the fields and the opening button. The send button looks at busy and the texts instead,
  // so a waiting answer can still be sent again unchanged.
  const isLocked = busy || isWaiting;
  if (!isOpen) {
    return (
      <EditorAction
        label="Ответить · условия и код"
        disabled={isLocked}
        onPress={() => {
          // Set in the same press that opens the card, so the input mounts with autoFocus on.
          // After a remount this state starts as false again, while isOpen may still be true.
          setJustOpened(true);
          change({ isOpen: true });
        }}
      />
    );
  }
  // The inputs keep the raw text, so spaces don't vanish while typing. A message of blanks alone
  // becomes empty here and disables sending.
  const message = reply.message.trim();
  const contact = reply.contact.trim();
  return (
    <Card title="Ваше предложение">
      <EditorInput
        multiline
        autoFocus={isJustOpened}
        label="Условия сопровождения"
        maxLength={1500}
        value={reply.message}
        disabled={isLocked}
        onChange={(text) => change({ message: text })}
      />
      <ContactFields
        channel={reply.channel}
        contact={reply.contact}
        labels={CONTACTS}
        disabled={isLocked}
        onChange={change}
      />
      <Checkbox
        label="Приложить мой код тренера"
        checked={reply.include_code}
        disabled={isLocked}
        onChange={(include_code) => change({ include_code })}
      />
      <AppText variant="small" tone="muted">
        Сообщение увидит только автор запроса. Подключение он подтверждает отдельно.
      </AppText>
      <EditorAction
        variant="primary"
        label="Отправить условия"
        busy={busy}
        disabled={!message || !contact}
        onPress={() => onSend({ ...reply, message, contact })}
      />
    </Card>
  );
}
