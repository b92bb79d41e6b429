import { useState } from 'react';
import type { DataAccessConsent } from '@/coaching/clients/createDataClient';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import { useDayEdit } from '@/coaching/kit/useDayCard';
import { ChangedElsewhere } from '@/coaching/kit/ChangedElsewhere';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { changedFields } from '@/lib/changedFields';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Notice } from '@/ui/Notice';
import { Tappable } from '@/ui/Tappable';
import { accessCommand, createAccessConsent } from './accessConsent';
import { AccessOptions } from './AccessOptions';
import { coachingAccessOptions, isGranted } from './coachingAccessOptions';

/** Where a coached member decides what the trainer sees and does. Give it a key made of the owner. */
export function NativeAccessPanel({ owner }: { owner: string }) {
  const [access] = useState(() => createAccessConsent(owner));
  const { record: consent, pending, message, isOutdated, isLoading, isBusy } = useDayEdit(access);
  const [isOpen, setOpen] = useState(false);
  const kept = useKeptForm({ owner, object: `access ${consent?.link?.link_id}` }, ticksOf(consent?.scopes));
  const selected = pending?.scopes ?? Object.keys(kept.form).filter((scope) => kept.form[scope]);

  async function save() {
    const command = pending ?? (consent && accessCommand(consent, selected));
    if (!command) return;
    const isSaved = await access.save(command);
    const { message: outcome } = access.card.news.get();
    if (isSaved) {
      kept.forget();
      setOpen(false);
      // Refused for good: what holds now is shown under the reason.
    } else if (!access.pending()) await access.card.load(outcome);
  }

  // Under the button that it answers.
  const news = isOutdated ? (
    <Notice
      kind="warning"
      text={message}
      action={{ label: 'Обновить разрешения', busy: isLoading, onPress: () => void access.card.load() }}
    />
  ) : (
    !!message && (
      <AppText variant="small" tone="soft" aria-live="polite">
        {message}
      </AppText>
    )
  );

  return (
    <Card>
      <Tappable aria-expanded={isOpen} onPress={() => setOpen(!isOpen)}>
        <AppText variant="subheading">{`Доступ тренеру ${isOpen ? '▾' : '▸'}`}</AppText>
        {pending ? (
          <AppText variant="small" tone="warning">
            {`Ждёт подтверждения: ${summaryOf(pending)}`}
          </AppText>
        ) : (
          (consent || !isOutdated) && (
            <AppText variant="small" tone="muted">
              {consent ? summaryOf(consent) : 'Загрузка…'}
            </AppText>
          )
        )}
      </Tappable>
      {!isOpen && news}
      {isOpen && consent && (
        <>
          <AccessOptions
            selected={selected}
            onChange={(scopes) => kept.change(changedFields(ticksOf(scopes), kept.form))}
            disabled={isBusy || pending !== null}
          />
          <AppText variant="small" tone="soft">
            {consent.document_text}
          </AppText>
          {!isBusy && !pending && <ChangedElsewhere kept={kept} />}
          <EditorAction
            variant="primary"
            label={pending ? 'Проверить сохранение' : 'Сохранить разрешения'}
            busy={isBusy}
            disabled={!pending && (!consent.link || isSameSet(selected, consent.scopes))}
            onPress={() => void save()}
          />
        </>
      )}
      {isOpen && news}
    </Card>
  );
}

/** Each scope for itself: one that was withdrawn elsewhere isn't granted again by ticking another. */
const ticksOf = (scopes: readonly string[] = []): Partial<Record<string, boolean>> => ({
  ...Object.fromEntries(
    coachingAccessOptions.flatMap((option) => option.scopes.map((scope) => [scope, false])),
  ),
  ...Object.fromEntries(scopes.map((scope) => [scope, true])),
});

/** What holds at the service or is on its way there, whatever is ticked. */
const summaryOf = ({ scopes }: Pick<DataAccessConsent, 'scopes'>) =>
  coachingAccessOptions
    .map((option) => `${option.label} ${isGranted(option, scopes) ? '✓' : '—'}`)
    .join(' · ');

const isSameSet = (one: readonly string[], other: readonly string[]) =>
  [...one].sort().join() === [...other].sort().join();
