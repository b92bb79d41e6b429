import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ResearchPackage } from '@/coaching/clients/records/researchPackage';
import { rub } from '@/coaching/clients/roubles';
import { researchQueue } from '@/coaching/commands/secureQueues';
import { useQueuedCommand } from '@/coaching/commands/useQueuedCommand';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { readMoment } from '@/lib/moments';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Tappable } from '@/ui/Tappable';
import { lines, space } from '@/ui/theme';
import { ResearchGraphic } from './ResearchGraphic';

interface NativeResearchPackageProps {
  owner: string;
  data: ResearchPackage;
  /** The package has reached the Council. */
  onSaved: () => void;
}

/** The package that a trainer's work gathers in, and the way to send it. */
export function NativeResearchPackage({ owner, data, onSaved }: NativeResearchPackageProps) {
  const { current, history } = data;
  const { pending, ready, busy, message, submit } = useQueuedCommand(owner, researchQueue);

  async function send() {
    const command = pending ?? {
      request_id: crypto.randomUuid(),
      preview_sha256: current.preview_sha256,
    };
    if (await submit(command)) onSaved();
  }

  return (
    <Card title={`Мой пакет № ${current.sequence ?? '—'}`}>
      <ResearchGraphic
        amount={current.amount_minor}
        threshold={current.threshold_minor}
        ready={current.can_submit}
        closing={current.closing}
      />
      {!!message && (
        <AppText tone="soft" aria-live="polite">
          {message}
        </AppText>
      )}
      <EditorAction
        variant="primary"
        label={pending ? 'Проверить отправку пакета' : 'Подтвердить и отправить в Совет'}
        busy={busy}
        disabled={!ready || (!pending && !current.can_submit)}
        onPress={() => void send()}
      />
      <AppText variant="small" tone="soft">
        {`${thresholdNote(current.closing)} Ранее отправленное участие повторно не используется.`}
      </AppText>
      <View style={styles.notes}>
        <AppText variant="smallStrong">Участие подопечных → формирование пакета → личный паевой фонд</AppText>
        <AppText variant="small" tone="muted">
          После отправки система автоматически принимает пакет и зачисляет сумму в пай. Возврат на банковский
          счёт оформляется отдельно.
        </AppText>
        <AppText variant="small" tone="muted">
          Прогресс показывает накопленное участие. Данные питания и тренировок собираются в сводку
          автоматически.
        </AppText>
        {current.pending_minor > 0 && (
          <AppText variant="small" tone="soft">
            {waitingLine(current)}
          </AppText>
        )}
      </View>
      <Expander title="Автоматическая сводка пакета">
        <AppText variant="bodyStrong">{current.report.title}</AppText>
        <AppText variant="small" tone="muted">
          {current.report.materials}
        </AppText>
        <AppText variant="small" tone="muted">
          {current.report.conclusions}
        </AppText>
      </Expander>
      <Expander title={`История пакетов · ${history.length}`}>
        {history.map((entry) => (
          <SentPackage key={entry.id} {...entry} />
        ))}
      </Expander>
    </Card>
  );
}

function Expander({ title, children }: { title: string; children: ReactNode }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <View style={styles.expander}>
      <Tappable aria-expanded={isOpen} onPress={() => setOpen(!isOpen)}>
        <AppText variant="bodyStrong" tone="accent">{`${isOpen ? '▾' : '▸'} ${title}`}</AppText>
      </Tappable>
      {isOpen && <View style={styles.notes}>{children}</View>}
    </View>
  );
}

const SentPackage = ({ sequence, amount_minor, status, created_at }: ResearchPackage['history'][number]) => (
  <View style={styles.sent}>
    <AppText variant="smallStrong">{`Пакет ${sequence ?? 'архивный'} · ${rub(amount_minor)}`}</AppText>
    <AppText variant="small" tone="muted">
      {status === 'credited' ? 'Принят и зачислен в пай' : 'Отправлен — зачисление ещё не подтверждено'}
      {` · ${readMoment(created_at)?.day ?? '—'}`}
    </AppText>
  </View>
);

const thresholdNote = (isClosing: boolean) =>
  isClosing
    ? 'Тренерский контур закрыт: положительный остаток можно отправить без порога 100 ₽.'
    : 'Следующий пакет доступен после нового накопления от 100 ₽.';

function waitingLine({ pending_minor, next_eligible_at }: ResearchPackage['current']): string {
  const nearest = readMoment(next_eligible_at);
  const date = nearest ? ` Ближайшая дата: ${nearest.day}, ${nearest.exactTime}.` : '';
  return `Ожидает выполнения условий: ${rub(pending_minor)}.${date}`;
}

const styles = StyleSheet.create({
  notes: { gap: space.sm },
  expander: { borderTopWidth: 1, borderTopColor: lines.soft },
  sent: { gap: space.xxs, paddingVertical: space.xs },
});
