import { StyleSheet, View } from 'react-native';
import { formatDay, type LocalDay } from '@/lib/localDay';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space, surfaces } from '@/ui/theme';
import type { DayFeedbackEntry, DayFeedbackRecord, FeedbackCommand } from '../clients/createFeedbackClient';
import { type FeedbackReaction, feedbackReactions } from '../clients/feedbackReactions';
import { useKeptForm } from '../commands/useKeptForm';
import { EditorAction } from '../kit/EditorAction';
import { EditorInput } from '../kit/EditorInput';
import { HeldPlace } from '../kit/HeldPlace';
import { DayCardNews } from '../kit/DayCardNews';
import { feedbackCommand, type FeedbackForm } from './feedbackDelivery';
import { useDayFeedback } from './useDayFeedback';

const COMMENT_LENGTH = 2000;

interface DayFeedbackProps {
  /** Whoever is signed in: the trainer, or the ward. */
  owner: string;
  ward: string;
  day: LocalDay;
}

/** A trainer's word on one day of a ward. Give it a key made of both. */
export function NativeDayFeedback({ owner, ward, day }: DayFeedbackProps) {
  const { record, pending, isBusy, load, save, ...news } = useDayFeedback(owner, ward, day);
  const shown = news.isOutdated ? null : record;

  return (
    <Card title={`Обратная связь за ${formatDay(day)}`}>
      <HeldPlace isEmpty={!shown && !news.message}>
        <DayCardNews {...news} isEmpty={!shown} onReload={() => void load()} />
        {shown?.can_edit === false && <FeedbackList items={shown.items} />}
        {shown?.can_edit && (
          <FeedbackEditor
            place={{ owner, ward, day }}
            record={shown}
            pending={pending}
            isBusy={isBusy}
            onSave={save}
          />
        )}
      </HeldPlace>
    </Card>
  );
}

function FeedbackList({ items }: { items: DayFeedbackEntry[] }) {
  const said = items.filter(({ reaction, comment }) => reaction || comment);
  if (said.length === 0) return <AppText tone="muted">Тренер пока не оставил обратную связь.</AppText>;
  return said.map(({ link_id, reaction, comment }) => {
    const sign = feedbackReactions.find(({ code }) => code === reaction);
    return (
      <View key={link_id} style={styles.entry}>
        {sign && <AppText variant="bodyStrong">{`${sign.emoji} ${sign.label}`}</AppText>}
        {!!comment && <AppText tone="soft">{comment}</AppText>}
      </View>
    );
  });
}

interface FeedbackEditorProps {
  place: DayFeedbackProps;
  record: DayFeedbackRecord;
  pending: FeedbackCommand | null;
  isBusy: boolean;
  onSave: (command: FeedbackCommand) => Promise<boolean>;
}

function FeedbackEditor({
  place: { owner, ward, day },
  record,
  pending,
  isBusy,
  onSave,
}: FeedbackEditorProps) {
  const { reaction = '', comment = '', revision = 0 } = record.items[0] ?? {};
  const entries = useKeptForm<FeedbackForm>(
    { owner, object: `feedback ${ward} ${day}`, revision },
    { reaction, comment },
  );
  const form = pending ?? entries.form;
  const isLocked = isBusy || pending !== null;

  async function save() {
    // Should the service refuse what had waited, its words are still there.
    entries.change({ reaction: form.reaction, comment: form.comment });
    if (await onSave(pending ?? feedbackCommand(record, ward, day, form))) entries.forget();
  }

  return (
    <>
      <ReactionPicker
        selected={form.reaction}
        disabled={isLocked}
        onSelect={(chosen) => entries.change({ reaction: chosen === form.reaction ? '' : chosen })}
      />
      <EditorInput
        label="Комментарий подопечному"
        labelHidden
        placeholder="Комментарий подопечному"
        multiline
        maxLength={COMMENT_LENGTH}
        value={form.comment}
        onChange={(text) => entries.change({ comment: text })}
        disabled={isLocked}
      />
      <EditorAction
        label={isBusy ? 'Сохраняем…' : pending ? 'Повторить сохранение' : 'Сохранить'}
        disabled={isBusy || !record.context}
        onPress={() => void save()}
      />
    </>
  );
}

interface ReactionPickerProps {
  selected: FeedbackReaction;
  disabled: boolean;
  onSelect: (reaction: FeedbackReaction) => void;
}

function ReactionPicker({ selected, disabled, onSelect }: ReactionPickerProps) {
  return (
    <View role="radiogroup" aria-label="Реакция" style={styles.reactions}>
      {feedbackReactions.map(({ code, emoji, label }) => (
        <Tappable
          key={code}
          role="radio"
          aria-checked={code === selected}
          aria-label={label}
          disabled={disabled}
          onPress={() => onSelect(code)}
          style={[styles.reaction, code === selected && selectedLook]}
        >
          <AppText variant="smallStrong" tone={code === selected ? 'accent' : 'soft'} centered>
            {`${emoji} ${label}`}
          </AppText>
        </Tappable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  entry: { gap: space.xs },
  reactions: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  reaction: {
    flexGrow: 1,
    paddingHorizontal: space.md,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
});
