import { useState } from 'react';
import { emptyBank, validBank } from '@/coaching/clients/bankDetails';
import type { BankProfile } from '@/coaching/clients/createFinanceClient';
import { bankQueue } from '@/coaching/commands/secureQueues';
import { useQueuedCommand } from '@/coaching/commands/useQueuedCommand';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Tappable } from '@/ui/Tappable';
import { BankFields } from './BankFields';

interface NativeBankProfileProps {
  owner: string;
  data: BankProfile;
  onSaved: () => void;
}

/** The details that the next returns start from. */
export function NativeBankProfile({ owner, data, onSaved }: NativeBankProfileProps) {
  const { pending, ready, busy, message, submit } = useQueuedCommand(owner, bankQueue);
  const [isOpen, setOpen] = useState(false);
  const [details, setDetails] = useState(data.bank_details ?? emptyBank);

  async function save() {
    const command = pending ?? {
      request_id: crypto.randomUuid(),
      base_revision: data.revision,
      bank_details: details,
    };
    if (await submit(command)) onSaved();
  }

  return (
    <Card>
      <Tappable aria-expanded={isOpen} onPress={() => setOpen(!isOpen)}>
        <AppText variant="bodyStrong" tone="accent">
          {`${isOpen ? '▾' : '▸'} Реквизиты вашего счета для пополнения`}
        </AppText>
      </Tappable>
      {!isOpen && pending && (
        <AppText variant="small" tone="soft">
          Есть незавершённое сохранение реквизитов.
        </AppText>
      )}
      {isOpen && (
        <BankFields
          value={pending?.bank_details ?? details}
          disabled={busy || !!pending}
          onChange={setDetails}
        />
      )}
      {isOpen && (
        <AppText variant="small" tone="muted">
          Сохраним для следующих заявок. Уже отправленные заявки останутся со своими реквизитами.
        </AppText>
      )}
      {!!message && (
        <AppText aria-live="polite" variant="small" tone="soft">
          {message}
        </AppText>
      )}
      {isOpen && (
        <EditorAction
          label={pending ? 'Проверить сохранение' : 'Сохранить реквизиты'}
          busy={busy}
          disabled={!ready || (!pending && !validBank(details))}
          onPress={() => void save()}
        />
      )}
    </Card>
  );
}
