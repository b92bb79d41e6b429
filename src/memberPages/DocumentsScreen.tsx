/*
 * Lists the member's acceptances of programs, each as a short statement with a date, a person and
 * a status. Records pass through `readAcceptance`, which fixes their text fields, and
 * `MemberRowsScreen` then draws a `Statement` for each. The status is worded from two separate
 * fields, the payment's and the enrollment's.
 */
import { readMoment } from '@/lib/moments';
import { readTextFields } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Divider } from '@/ui/Divider';
import { createMemberRows } from './memberRows';
import { MemberRowsScreen } from './MemberRowsScreen';

/**
 * Derived from the reader, so a field added to its list appears in the type as well.
 */
export type ConnectionAcceptance = ReturnType<typeof readAcceptance>;

/**
 * The two lists are `as const` so that the field names stay literal; as plain strings they would
 * give the type no known keys.
 */
const readAcceptance = (record: unknown) =>
  readTextFields(
    record,
    ...(['id', 'accepted_at', 'item_title', 'program_title', 'tier_title'] as const),
    ...(['member_number', 'full_name', 'enrollment_id', 'payment_status', 'enrollment_status'] as const),
  );

const acceptances = createMemberRows('acceptances', readAcceptance);

/**
 * Only the two fields the wording needs, so `statusText` can be called without a whole acceptance.
 */
type Progress = Pick<ConnectionAcceptance, 'payment_status' | 'enrollment_status'>;

/**
 * Both statuses are compared in lowercase, so "PAID" counts as "paid".
 */
export function statusText({ payment_status, enrollment_status }: Progress): string {
  const payment = payment_status.toLowerCase();
  const enrollment = enrollment_status.toLowerCase();
  // Either sign is enough and is checked first: an active enrollment counts as activated even
  // while the payment is still "pending".
  if (payment === 'paid' || enrollment === 'active') return 'Принято перед оплатой. Участие активировано.';
  // Any other status, such as a cancelled payment, gets just the neutral sentence, with no claim
  // about what comes next.
  return payment === 'pending' || enrollment === 'awaiting_payment'
    ? 'Принято перед оплатой. Ожидает подтверждения платежа.'
    : 'Принято перед оплатой.';
}

export function DocumentsScreen() {
  return (
    <MemberRowsScreen
      title="Принятие целевых программ"
      subtitle="Краткие записи о фактическом принятии участия перед оплатой."
      rows={acceptances}
      loading="Загружаем записи..."
      failure="Не удалось загрузить записи"
      empty={{
        icon: 'file-document-outline',
        title: 'Записей пока нет',
        text: 'После выбора целевой программы, принятия условий и создания платежа здесь появится краткая запись.',
      }}
      card={(acceptance) => <Statement {...acceptance} />}
    />
  );
}

function Statement(acceptance: ConnectionAcceptance) {
  // A date that can't be read leaves blanks in the lines below, like the unfilled fields of a
  // paper form.
  const moment = readMoment(acceptance.accepted_at);
  // The item's title goes before the program's, and a general name stands in when both are empty.
  // In the list of lines, an empty `full_name` makes its entry an empty string, which the filter
  // removes; the other lines stay and show a dash or blanks.
  return (
    <Card title="Заявление на участие">
      <AppText variant="small" tone="muted">
        Заявление на участие в целевой программе:
      </AppText>
      <AppText variant="bodyStrong">
        {acceptance.item_title || acceptance.program_title || 'Целевая программа'}
      </AppText>
      <Divider />
      <AppText variant="small" tone="soft">
        {[
          `Дата: ${moment?.day ?? '__.__.____'}`,
          `Время: ${moment?.time ?? '__:__'}`,
          `Пайщик № ${acceptance.member_number || '—'}`,
          acceptance.full_name && `ФИО: ${acceptance.full_name}`,
          `Уровень участия: ${acceptance.tier_title || '—'}`,
        ]
          .filter(Boolean)
          .join('\n')}
      </AppText>
      <AppText variant="smallStrong" tone="accent">
        {statusText(acceptance)}
      </AppText>
      <AppText variant="meta" tone="muted">{`enrollment: ${acceptance.enrollment_id || '—'}`}</AppText>
    </Card>
  );
}
