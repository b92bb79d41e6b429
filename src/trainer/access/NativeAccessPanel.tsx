/*
 * Shows which access the trainer has and lets the member change it. Ticks go into a kept draft;
 * saving turns the draft into a command, and a command still without a definite answer takes the
 * draft's place until it is settled. The summary line shows the consent on record, so it can
 * differ from the boxes below it.
 */
import { useState } from 'react';
import type { DataAccessConsent } from '@/coaching/clients/createDataClient';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import { useDayEdit } from '@/coaching/kit/useDayCard';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Notice } from '@/ui/Notice';
import { Tappable } from '@/ui/Tappable';
import { accessCommand, createAccessConsent } from './accessConsent';
import { AccessOptions } from './AccessOptions';
import { coachingAccessOptions, isGranted } from './coachingAccessOptions';

/** Where a coached member decides what the trainer sees and does. Give it a key made of the owner. */
export function NativeAccessPanel({ owner }: { owner: string }) {
  // Made once per mount, so a new owner needs a new key to get their own access object.
  const [access] = useState(() => createAccessConsent(owner));
  const { record: consent, pending, message, isOutdated, isLoading, isBusy } = useDayEdit(access);
  const [isOpen, setOpen] = useState(false);
  // Until the consent is loaded, revision 0 and an empty list stand in; the boxes are not drawn
  // before that.
  const { form, change, forget } = useKeptForm(
    { owner, object: 'access', revision: consent?.revision ?? 0 },
    { scopes: consent?.scopes ?? [] },
  );
  // While a command waits, the boxes show what was sent, not the draft.
  const selected = pending?.scopes ?? form.scopes;

  async function save() {
    // A waiting command is sent again unchanged; building a new one would give it another
    // request_id.
    const command = pending ?? (consent && accessCommand(consent, selected));
    if (!command) return;
    const isSaved = await access.save(command);
    // Read from the card, since the values of this render date from before the save.
    const after = access.card.get();
    // The outcome is still unknown: draft and open panel stay, and the button offers to check
    // again.
    if (!isSaved && after.value?.pending) return;
    // Reached after success or a final refusal; in both cases the draft no longer matches what
    // holds.
    forget();
    if (isSaved) setOpen(false);
    // Refused for good: what holds now is shown under the reason.
    else await access.card.load(after.message);
  }

  return (
    <Card>
      <Tappable aria-expanded={isOpen} onPress={() => setOpen(!isOpen)}>
        <AppText variant="subheading">{`Доступ тренеру ${isOpen ? '▾' : '▸'}`}</AppText>
        {!isOutdated && (
          <AppText variant="small" tone="muted">
            {consent ? summaryOf(consent) : 'Загрузка…'}
          </AppText>
        )}
      </Tappable>
      {isOutdated && (
        <Notice
          kind="warning"
          text={message}
          action={{
            label: 'Обновить разрешения',
            busy: isLoading,
            onPress: () => void access.card.load(),
          }}
        />
      )}
      {!isOutdated && !!message && (
        <AppText variant="small" tone="soft" aria-live="polite">
          {message}
        </AppText>
      )}
      {isOpen && consent && (
        <>
          <AccessOptions
            selected={selected}
            onChange={(scopes) => change({ scopes })}
            disabled={isBusy || pending !== null}
          />
          <AppText variant="small" tone="soft">
            {consent.document_text}
          </AppText>
          <EditorAction
            variant="primary"
            label={pending ? 'Проверить сохранение' : 'Сохранить разрешения'}
            busy={isBusy}
            disabled={!pending && (!consent.link || isSameSet(selected, consent.scopes))}
            onPress={() => void save()}
          />
        </>
      )}
    </Card>
  );
}

/** What holds at the service, whatever is ticked. */
const summaryOf = ({ scopes }: DataAccessConsent) =>
  coachingAccessOptions
    .map((option) => `${option.label} ${isGranted(option, scopes) ? '✓' : '—'}`)
    .join(' · ');

/**
 * Order must not count: unticking an option and ticking it again moves its scopes to the end. Both
 * lists are copied because sort changes its array in place.
 */
const isSameSet = (one: readonly string[], other: readonly string[]) =>
  [...one].sort().join() === [...other].sort().join();
