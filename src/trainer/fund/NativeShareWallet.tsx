import { type BankDetails, emptyBank, validBank } from '@/coaching/clients/bankDetails';
import type { BankProfile, ShareReturnCommand } from '@/coaching/clients/createFinanceClient';
import type { ShareAccount } from '@/coaching/clients/records/shareAccount';
import { parseRub, rub } from '@/coaching/clients/roubles';
import { returnQueue } from '@/coaching/commands/secureQueues';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import { useQueuedCommand } from '@/coaching/commands/useQueuedCommand';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { Sheet } from '@/ui/Sheet';
import { useClosingPanel } from '@/ui/useClosingPanel';
import { BankFields, BankReview } from './BankFields';
import { ShareBalance } from './ShareBalance';
import { ShareReturns } from './ShareReturns';

export const NO_ACCOUNT_TEXT =
  'Личный паевой счёт ещё не открыт. Статус тренера для личного фонда не требуется.';

interface NativeShareWalletProps {
  owner: string;
  data: ShareAccount;
  bank: BankProfile;
  /** A return was taken in. */
  onSaved: () => void;
}

/** The balance, and the requests to have a part of it returned to a bank account. */
export function NativeShareWallet(props: NativeShareWalletProps) {
  return (
    <Card title="Личный паевой фонд">
      {props.data.account.exists ? <Wallet {...props} /> : <AppText tone="soft">{NO_ACCOUNT_TEXT}</AppText>}
    </Card>
  );
}

function Wallet({ owner, data: { account, returns }, bank, onSaved }: NativeShareWalletProps) {
  const { available_minor: available, return_terms: terms } = account;
  const { pending, ready, busy, message, submit } = useQueuedCommand(owner, returnQueue);
  const { form, change, forget } = useKeptForm(
    { owner, object: 'share return', revision: `${account.revision} ${bank.revision}` },
    {
      isOpen: false,
      amount: '',
      details: bank.bank_details ?? emptyBank,
      /** What the member looks over before it goes out. */
      prepared: null as ShareReturnCommand | null,
    },
  );
  const mayReturn = !account.return_blocked && available >= terms.minimum_minor;

  async function send(command: ShareReturnCommand) {
    if (!(await submit(command))) return;
    forget();
    onSaved();
  }

  const news = !!message && (
    <AppText aria-live="polite" tone="soft">
      {message}
    </AppText>
  );
  const check = (command: ShareReturnCommand) => (
    <>
      <AppText variant="bodyStrong">{`К возврату: ${rub(command.amount_minor)}`}</AppText>
      <BankReview value={command.bank_details} />
      <AppText variant="small" tone="muted">
        Сумма будет зарезервирована. Реквизиты фиксируются в этой заявке. Возврат подтвердит администратор
        после перевода.
      </AppText>
      <EditorAction
        variant="primary"
        label={pending ? 'Проверить отправку' : 'Подтвердить заявку на возврат'}
        busy={busy}
        disabled={!ready}
        onPress={() => void send(command)}
      />
    </>
  );
  const isChecking = form.prepared !== null;
  const { shown } = useClosingPanel(isChecking ? (pending ?? form.prepared) : null);
  const checkTitle = pending ? 'Проверка отправленной заявки' : 'Проверьте заявку';
  const backToForm = () => change({ prepared: null });

  return (
    <>
      <ShareBalance {...account} />
      <AppText variant="small" tone="soft">
        {terms.message || 'Запрос возврата — от 100 ₽. Перевод в среднем за 2 дня.'}
      </AppText>
      {!isChecking && news}
      {!pending && !form.isOpen && (
        <EditorAction
          variant="primary"
          label="Забрать паевой взнос"
          disabled={!ready || !mayReturn}
          onPress={() => change({ isOpen: true })}
        />
      )}
      {!pending && form.isOpen && (
        <ReturnForm
          {...form}
          change={change}
          isPossible={(amount) => mayReturn && amount >= terms.minimum_minor && amount <= available}
          onCheck={(amount) =>
            change({
              prepared: {
                request_id: crypto.randomUuid(),
                base_revision: account.revision,
                amount_minor: amount,
                bank_details: form.details,
              },
            })
          }
        />
      )}
      {pending && !isChecking && (
        <>
          <AppText variant="subheading" role="heading" aria-level={3}>
            {checkTitle}
          </AppText>
          {check(pending)}
        </>
      )}
      {/* The form is long: a card in its place would begin above the screen's edge. */}
      <Sheet open={isChecking} title={checkTitle} onClose={() => busy || backToForm()}>
        {news}
        {shown && check(shown)}
        {!pending && <EditorAction label="Назад к редактированию" disabled={busy} onPress={backToForm} />}
      </Sheet>
      <ShareReturns {...returns} />
    </>
  );
}

interface ReturnFormProps {
  amount: string;
  details: BankDetails;
  change: (changes: Partial<Pick<ReturnFormProps, 'amount' | 'details'> & { isOpen: boolean }>) => void;
  isPossible: (amount: number) => boolean;
  onCheck: (amount: number) => void;
}

function ReturnForm({ amount, details, change, isPossible, onCheck }: ReturnFormProps) {
  const kopecks = parseRub(amount);
  const isComplete = kopecks !== null && isPossible(kopecks) && validBank(details);
  return (
    <>
      <EditorInput
        numeric
        label="Сумма возврата, ₽"
        value={amount}
        onChange={(text) => change({ amount: text })}
      />
      <BankFields value={details} onChange={(changed) => change({ details: changed })} />
      <ButtonRow>
        <EditorAction label="Отмена" onPress={() => change({ isOpen: false })} />
        <EditorAction
          variant="primary"
          label="Проверить сумму и реквизиты"
          disabled={!isComplete}
          onPress={() => kopecks !== null && onCheck(kopecks)}
        />
      </ButtonRow>
    </>
  );
}
