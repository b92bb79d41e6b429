/*
 * Lets a member rate a trainer from two sources of values: a draft held by useKeptForm and a
 * publication that still waits for its answer. The store from createReviewForm loads the member's
 * own review together with that waiting command. The fields show the waiting command if it is
 * about this trainer, else the draft. Sending first copies what is shown into the draft, then
 * publishes, and drops the draft once publish returns true. While something waits the fields are
 * locked, and the main action sends the waiting command again in place of the entries.
 */
import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import type { OwnTrainerReview } from '@/coaching/clients/createTrainerReviewClient';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { useLatest } from '@/ui/useLatest';
import { createReviewForm, type ReviewEntries } from './createReviewForm';
import { Star } from './Stars';

/**
 * Applied to the text as typed, so outer spaces count here although reviewCommand trims them
 * before sending.
 */
const LONGEST_NAME = 60;
const LONGEST_COMMENT = 2000;

interface NativeTrainerReviewFormProps {
  owner: string;
  trainer: string;
  /**
   * Runs after a confirmed publication or hiding, once the form has tried to reload its own state.
   */
  onSaved: () => void;
}

/** Where a member rates their trainer in public. Give it a key made of both. */
export function NativeTrainerReviewForm({ owner, trainer, onSaved }: NativeTrainerReviewFormProps) {
  const { own, pending, isLoaded, isBusy, message, load, publish } = useReviewForm(owner, trainer, onSaved);
  // Null both before the first answer and when the member has no review, so the two cases share
  // the defaults below: revision 0, no stars, empty texts.
  const review = own?.review ?? null;
  // The draft is identified by owner, trainer and revision, so a draft begun on revision 3 is told
  // apart from one begun on revision 4.
  const kept = useKeptForm<ReviewEntries>(
    { owner, object: `review ${trainer}`, revision: review?.revision ?? 0 },
    { stars: review?.stars ?? 0, display_name: review?.display_name ?? '', comment: review?.comment ?? '' },
  );
  // A waiting command about another trainer is not shown here, as its name and text belong to that
  // page. It still locks the fields, because isLocked looks at any pending command.
  const entries = pending?.trainer_id === trainer ? pending : kept.form;
  // Asks for a link_id as well as the permission. It may come from the connection or from the
  // review, the same two places that reviewCommand reads.
  const mayPublish = canPublish(own);
  const isLocked = isBusy || !isLoaded || pending !== null || !mayPublish;

  // Hiding goes the same way as publishing: the command carries stars, name and comment in both
  // cases, and the flag alone tells them apart.
  async function send(withdrawn: boolean) {
    // The entries may be a whole waiting command, so the three fields are picked out to keep its
    // request_id and revision out of the draft.
    const { stars, display_name, comment } = entries;
    // Should the service refuse what had waited, it is still there to be put right.
    kept.change({ stars, display_name, comment });
    // False covers a refusal, a lost answer and a form closed meanwhile; in each case the draft
    // stays.
    if (await publish(entries, withdrawn)) kept.forget();
  }

  // With a command waiting, the main action needs just a finished load. Otherwise it also needs
  // permission, at least one star and a name that is not blank: "  " trims to nothing and keeps it
  // disabled.
  return (
    <Card title="Ваш отзыв о тренере">
      <AppText variant="small" tone="muted">
        Имя, звёзды и текст увидят другие пользователи. Телефон и почта не публикуются. Тренер узнает, кто
        оставил отзыв.
      </AppText>
      <StarChoice stars={entries.stars} onChange={(stars) => kept.change({ stars })} disabled={isLocked} />
      <EditorInput
        label="Публичное имя или псевдоним"
        maxLength={LONGEST_NAME}
        value={entries.display_name}
        onChange={(display_name) => kept.change({ display_name })}
        disabled={isLocked}
      />
      <EditorInput
        label="Что вам понравилось или чего не хватило?"
        multiline
        maxLength={LONGEST_COMMENT}
        value={entries.comment}
        onChange={(comment) => kept.change({ comment })}
        disabled={isLocked}
      />
      {pending && (
        <AppText variant="small" tone="soft">
          Есть незавершённая публикация. Проверим её без повторной оценки.
        </AppText>
      )}
      {isLoaded && !mayPublish && !pending && (
        <AppText variant="small" tone="soft">
          Публиковать и менять отзыв можно во время действующего подключения.
        </AppText>
      )}
      {!!message && (
        <AppText tone="soft" aria-live="polite">
          {message}
        </AppText>
      )}
      <EditorAction
        label={labelOf(pending !== null, review)}
        busy={isBusy}
        disabled={!isLoaded || (!pending && (!mayPublish || !entries.stars || !entries.display_name.trim()))}
        onPress={() => void send(false)}
      />
      {review && !review.withdrawn && !pending && (
        <EditorAction
          variant="quiet"
          label="Скрыть мой отзыв"
          disabled={isBusy || !isLoaded}
          onPress={() => void send(true)}
        />
      )}
      {!isLoaded && !isBusy && (
        <EditorAction variant="quiet" label="Повторить загрузку отзыва" onPress={() => void load()} />
      )}
    </Card>
  );
}

function useReviewForm(owner: string, trainer: string, whenSaved: () => void) {
  // The store below depends on this function, so it has to keep its identity between renders; a
  // new one each time would build a new store and lose the loaded state.
  const onSaved = useLatest(whenSaved);
  const form = useMemo(() => createReviewForm(owner, trainer, onSaved), [owner, trainer, onSaved]);
  // What open returns becomes the effect's cleanup, so the form is closed on unmount and before
  // another store takes over.
  useEffect(() => form.open(), [form]);
  const state = useSyncExternalStore(form.subscribe, form.get);
  return { ...state, load: form.load, publish: form.publish };
}

interface StarChoiceProps {
  /**
   * 0 stands for no choice yet: no star is filled or checked.
   */
  stars: number;
  onChange: (stars: number) => void;
  disabled: boolean;
}

/**
 * Filling is cumulative but checking is not: with 4 stars, places 1 to 4 are filled and only the
 * fourth is announced as checked.
 */
const StarChoice = ({ stars, onChange, disabled }: StarChoiceProps) => (
  <View role="radiogroup" aria-label="Оценка" style={styles.stars}>
    {[1, 2, 3, 4, 5].map((place) => (
      <Tappable
        key={place}
        role="radio"
        aria-label={`${place} из 5 звёзд`}
        aria-checked={place === stars}
        disabled={disabled}
        onPress={() => onChange(place)}
        style={styles.star}
      >
        <Star size={32} filled={place <= stars} />
      </Tappable>
    ))}
  </View>
);

/** A publication names the connection that it speaks of. */
const canPublish = (own: OwnTrainerReview | null) =>
  !!own?.can_publish && !!(own.link_id || own.review?.link_id);

function labelOf(isPending: boolean, review: OwnTrainerReview['review']): string {
  // Comes first because a press then repeats the waiting command, whatever the loaded review says.
  if (isPending) return 'Проверить публикацию';
  // A withdrawn review counts as none, so the member is offered to publish again, not to update.
  return review && !review.withdrawn ? 'Обновить публичный отзыв' : 'Опубликовать отзыв';
}

const styles = StyleSheet.create({
  // The stars line up with the fields; their touch areas reach into the margin.
  stars: { flexDirection: 'row', gap: space.xs, marginLeft: -space.sm },
  star: { alignItems: 'center' },
});
