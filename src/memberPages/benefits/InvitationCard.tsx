/*
 * Shows the member's invitation code with a copy button, or a button that asks for one. The code
 * is owned by the parent: `issue` ignores what `onIssue` returns, and the code appears once it is
 * passed down. Failed requests and copying share one message, the newest replacing the last.
 */
import { useState } from 'react';
import { clipboard } from '@/platform/clipboard';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Notice } from '@/ui/Notice';
import { benefitsFailure } from './benefitsClient';

interface InvitationCardProps {
  /**
   * An empty string counts as no code, just as undefined does.
   */
  code?: string;
  /** Fails with a message for the member. */
  onIssue: (requestId: string) => Promise<string>;
}

export function InvitationCard({ code, onIssue }: InvitationCardProps) {
  // One id for all attempts: the answer to the last one may only have been lost.
  const [requestId] = useState(crypto.randomUuid);
  const [isIssuing, setIssuing] = useState(false);
  const [message, setMessage] = useState<{ kind: 'success' | 'error'; text: string } | null>(null);

  async function issue() {
    setIssuing(true);
    setMessage(null);
    try {
      await onIssue(requestId);
    } catch (error) {
      const text = benefitsFailure(error, 'Не удалось получить код. Повторите запрос.');
      setMessage({ kind: 'error', text });
    }
    // Reached after success and failure alike, because the catch doesn't rethrow; otherwise the
    // button would stay busy.
    setIssuing(false);
  }

  // Both outcomes become a message. Selecting by hand remains possible after a failure because the
  // code's text is selectable.
  const copy = (text: string) =>
    clipboard.write(text).then(
      () => setMessage({ kind: 'success', text: 'Код скопирован. Отправьте его другу.' }),
      () => setMessage({ kind: 'error', text: 'Не удалось скопировать. Выделите код долгим нажатием.' }),
    );

  return (
    <Card title="Моё приглашение">
      <AppText variant="small" tone="soft">
        Бонусный код общий для приложения и мини-аппа.
      </AppText>
      {code ? (
        <>
          <AppText variant="figure" tone="accent" selectable aria-label={`Мой реферальный код ${code}`}>
            {code}
          </AppText>
          <Button icon="content-copy" label="Скопировать код" onPress={() => void copy(code)} />
        </>
      ) : (
        <Button
          label={isIssuing ? 'Получаем код…' : 'Получить мой код'}
          busy={isIssuing}
          onPress={() => void issue()}
        />
      )}
      {message && <Notice {...message} />}
    </Card>
  );
}
