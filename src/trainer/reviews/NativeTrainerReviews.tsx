/*
 * Shows a trainer's average, the number of reviews and one page of them at a time, and gives
 * anyone but the trainer a form for their own review. The rating comes from a store made for the
 * pair of owner and trainer, whose pages replace one another. The summary card stands in all
 * states, with texts chosen for loading, failure, an empty rating and a filled one. When the form
 * reports a saved review, the rating starts again from its first page and the parent is told.
 */
import { useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import type { TrainerReview, TrainerReviewPage } from '@/coaching/clients/createTrainerReviewClient';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { readMoment } from '@/lib/moments';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Notice } from '@/ui/Notice';
import { space } from '@/ui/theme';
import { createTrainerRating } from './createTrainerRating';
import { NativeTrainerReviewForm } from './NativeTrainerReviewForm';
import { Star, Stars } from './Stars';

interface NativeTrainerReviewsProps {
  /** The signed-in member. */
  owner: string;
  /** The owner, for a trainer's own rating. */
  trainer: string;
  /** The member's own review was published, changed or hidden. */
  onReviewed?: () => void;
}

/** A trainer's public rating, and the member's own review of another. */
export function NativeTrainerReviews({ owner, trainer, onReviewed }: NativeTrainerReviewsProps) {
  // Another owner or trainer gets a new store with an empty page, so the former trainer's figures
  // do not linger under the new name.
  const rating = useMemo(() => createTrainerRating(owner, trainer), [owner, trainer]);
  // The effect's cleanup is the cancelling function that open returns, so an answer that comes
  // after unmounting is dropped.
  useEffect(() => rating.open(), [rating]);
  // A failed reload leaves the page in place, so an error may stand below a rating loaded earlier.
  const { page, isBusy, error } = useSyncExternalStore(rating.subscribe, rating.get);
  // Says what the member asked for; the list also needs a page, and the button is disabled until
  // there is one.
  const [areReviewsOpen, setReviewsOpen] = useState(false);
  // Closing unmounts the form and its store, so opening it again loads the member's review afresh.
  const [isFormOpen, setFormOpen] = useState(false);
  const isOwn = trainer === owner;
  // Called without an offset, it goes back to the first page. The wrapper also keeps the press
  // event from arriving in load as the offset.
  const reload = () => void rating.load();

  // The action for further reviews depends on next_offset being other than null, so the fallback
  // to 0 in its handler merely satisfies the type.
  return (
    <View style={styles.section}>
      <AppText variant="subheading" role="heading" aria-level={2}>
        {isOwn ? 'Ваш рейтинг и отзывы' : 'Рейтинг и отзывы о тренере'}
      </AppText>
      <Card contentStyle={styles.summary}>
        <Average page={page} />
        <AppText tone="soft">{countLine(page, !!error)}</AppText>
        <AppText variant="small" tone="muted">
          {noteOf(page)}
        </AppText>
        <Button
          variant="quiet"
          compact
          aria-expanded={areReviewsOpen}
          label={areReviewsOpen ? 'Свернуть отзывы' : 'Посмотреть отзывы'}
          disabled={!page}
          onPress={() => setReviewsOpen(!areReviewsOpen)}
          style={styles.link}
        />
      </Card>
      {!!error && (
        <Notice
          kind="warning"
          text={error}
          action={{ label: 'Повторить загрузку рейтинга', busy: isBusy, onPress: reload }}
        />
      )}
      {areReviewsOpen && page && (
        <>
          {page.items.map((review, index) => (
            <Review key={index} {...review} />
          ))}
          {page.next_offset !== null && (
            <EditorAction
              label="Следующие отзывы"
              disabled={isBusy}
              onPress={() => void rating.load(page.next_offset ?? 0)}
            />
          )}
          <EditorAction variant="quiet" label="К новым отзывам" disabled={isBusy} onPress={reload} />
        </>
      )}
      {!isOwn && (
        <EditorAction
          label={isFormOpen ? 'Закрыть мой отзыв' : 'Оставить или изменить отзыв'}
          onPress={() => setFormOpen(!isFormOpen)}
        />
      )}
      {!isOwn && isFormOpen && (
        <NativeTrainerReviewForm
          key={`${owner} ${trainer}`}
          owner={owner}
          trainer={trainer}
          onSaved={() => {
            // The member's review may change both count and average. A reader who was on a later
            // page returns to the first.
            reload();
            // Runs once the reload has begun, without waiting for it to end.
            onReviewed?.();
          }}
        />
      )}
    </View>
  );
}

function Average({ page }: { page: TrainerReviewPage | null }) {
  // One decimal with a comma: 4.666 becomes "4.7", then "4,7", and 5 becomes "5,0". Without a page
  // or an average a dash stands in.
  const average = page?.average?.toFixed(1).replace('.', ',') ?? '—';
  // One label covers star, number and scale, such as "★ 4,7 / 5", so that they are announced as a
  // single picture.
  return (
    <View role="img" aria-label={`★ ${average} / 5`} style={styles.average}>
      <Star size={26} />
      <AppText variant="title">{average}</AppText>
      <AppText tone="muted">/ 5</AppText>
    </View>
  );
}

/**
 * Must stay free of state of its own: the list keys reviews by their place on the page, so the
 * next page reuses these components for other reviews. An empty comment and a missing ward_id take
 * no line, and an unreadable date leaves its line blank.
 */
function Review({ display_name, stars, comment, created_at, ward_id }: TrainerReview) {
  return (
    <Card contentStyle={styles.review}>
      <View style={styles.author}>
        <AppText variant="bodyStrong">{display_name}</AppText>
        <Stars count={stars} />
      </View>
      {!!comment && <AppText tone="soft">{comment}</AppText>}
      <AppText variant="meta" tone="muted">
        {readMoment(created_at)?.day}
      </AppText>
      {!!ward_id && <AppText variant="meta" tone="muted" selectable>{`ID подопечного: ${ward_id}`}</AppText>}
    </Card>
  );
}

function countLine(page: TrainerReviewPage | null, hasFailed: boolean): string {
  // A loaded page outweighs a later failure, so the last known count stays in view.
  if (page) return `Отзывов: ${page.count}`;
  // A retry clears the error first, which turns this line from unavailable back to loading.
  return hasFailed ? 'Рейтинг временно недоступен' : 'Загружаем рейтинг…';
}

function noteOf(page: TrainerReviewPage | null): string {
  // Covers loading and failure alike; countLine tells the two apart.
  if (!page) return 'Здесь появятся оценки и отзывы подопечных.';
  return page.count > 0
    ? 'Оценки подопечных с подтверждённым подключением.'
    : 'Пока нет опубликованных оценок.';
}

const styles = StyleSheet.create({
  section: { gap: space.md },
  summary: { gap: space.xs },
  average: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  link: { marginLeft: -space.lg, marginBottom: -space.sm },
  review: { gap: space.xs },
  author: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: space.md,
  },
});
