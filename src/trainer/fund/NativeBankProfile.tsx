import { emptyBank, validBank } from '@/coaching/clients/bankDetails';
import type { BankProfile } from '@/coaching/clients/createFinanceClient';
import { bankQueue } from '@/coaching/commands/secureQueues';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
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
  const { form, change, forget } = useKeptForm(
    { owner, object: 'bank profile', revision: data.revision },
    { isOpen: false, details: data.bank_details ?? emptyBank },
  );
  const { isOpen, details } = form;

  async function save() {
    const command = pending ?? {
      request_id: crypto.randomUuid(),
      base_revision: data.revision,
      bank_details: details,
    };
    if (!(await submit(command))) return;
    forget();
    onSaved();
  }

  return (
    <Card>
      <Tappable aria-expanded={isOpen} onPress={() => change({ isOpen: !isOpen })}>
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
          onChange={(changed) => change({ details: changed })}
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
