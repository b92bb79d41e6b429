/*
 * Lays out a trainer's public page: the head with photo and bio, connecting by code, reviews, and
 * the published stories of wards with a button for the next ones. It holds no data of its own; the
 * page comes in from the parent, and asking, connecting, reviewing and paging are reported back
 * through callbacks. On the owner's own page the ways to choose or connect to the trainer are left
 * out.
 */
import { StyleSheet, View } from 'react-native';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { Card } from '@/ui/Card';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { NativeTrainerReviews } from '../reviews/NativeTrainerReviews';
import { DirectoryConnect } from './DirectoryConnect';
import { DirectoryPhoto } from './DirectoryPhoto';
import type { DirectorySuccess, DirectoryTrainerPage } from './directoryRecords';

interface TrainerPageProps {
  owner: string;
  page: DirectoryTrainerPage;
  /**
   * Concerns the button for the next results; asking the trainer stays possible meanwhile.
   */
  busy: boolean;
  /** Why the next results haven't come. */
  message: string;
  onAsk: () => void;
  onConnected: () => void;
  onReviewed: () => void;
  /**
   * Gets next_offset from the current page as it stands, so the parent needn't count the results
   * already shown.
   */
  onShowResults: (offset: number) => void;
}

/** A trainer as everybody sees them: the card, reviews, and what wards have reached. */
export function TrainerPage({
  owner,
  page: { profile, successes },
  busy,
  message,
  onAsk,
  onConnected,
  onReviewed,
  onShowResults,
}: TrainerPageProps) {
  // The trainer's id keys both the connecting card and the reviews, so neither carries its state
  // over to another trainer. The two are siblings and need different keys, hence the "reviews "
  // prefix on one of them.
  const { trainer_id: trainerId, display_name, bio, avatar_id } = profile;
  // A next_offset of null means there are no further results and hides the button. The check is
  // against null, so an offset of 0 would still count as one.
  const { items, next_offset: next } = successes;
  // The trainer viewing their own page gets neither the request button nor the connecting card.
  // The reviews are rendered in both cases.
  const isOwnPage = trainerId === owner;
  const largeText = useLargeText();
  return (
    <Body
      bottomInset={0}
      footer={
        !isOwnPage && (
          <EditorAction variant="primary" label="Выбрать тренера · отправить запрос" onPress={onAsk} />
        )
      }
    >
      <View style={[styles.head, largeText && styles.stacked]}>
        <DirectoryPhoto owner={owner} id={avatar_id} size={96} />
        <AppText variant="heading" role="heading" aria-level={2} style={!largeText && styles.name}>
          {display_name}
        </AppText>
      </View>
      {!!bio && <AppText tone="soft">{bio}</AppText>}
      {!isOwnPage && (
        <DirectoryConnect key={trainerId} owner={owner} trainerId={trainerId} onSaved={onConnected} />
      )}
      <NativeTrainerReviews
        key={`reviews ${trainerId}`}
        owner={owner}
        trainer={trainerId}
        onReviewed={onReviewed}
      />
      <AppText variant="subheading" role="heading" aria-level={2}>
        Результаты подопечных
      </AppText>
      {items.length === 0 && <AppText tone="muted">Публичных историй пока нет.</AppText>}
      {items.map((success) => (
        <SuccessCard key={success.publication_id} owner={owner} success={success} />
      ))}
      {!!message && (
        <AppText variant="small" tone="warning" aria-live="polite">
          {message}
        </AppText>
      )}
      {next !== null && (
        <EditorAction label="Следующие результаты" busy={busy} onPress={() => onShowResults(next)} />
      )}
    </Body>
  );
}

/**
 * One published story. Title and author are always shown, while photos and text appear only when
 * given, so a story without either is just a heading.
 */
function SuccessCard({ owner, success }: { owner: string; success: DirectorySuccess }) {
  const { title, display_name, story, before_photo_id, after_photo_id } = success;
  // Each label is tied to its id before the filter, so a lone photo keeps the right one: with
  // before_photo_id null and only the second photo set, a single picture labelled 'После' remains.
  // With neither set, the row of photos is left out.
  const photos = [
    { label: 'До', id: before_photo_id },
    { label: 'После', id: after_photo_id },
  ].filter(({ id }) => id !== null);
  const largeText = useLargeText();
  return (
    <Card>
      <View>
        <AppText variant="bodyStrong" role="heading" aria-level={3}>
          {title}
        </AppText>
        <AppText variant="small" tone="muted">
          {`${display_name} · опубликовано автором`}
        </AppText>
      </View>
      {photos.length > 0 && (
        <View style={[styles.photos, largeText && styles.stacked]}>
          {photos.map(({ label, id }) => (
            <View key={label} style={styles.photo}>
              <DirectoryPhoto owner={owner} id={id} size={120} />
              <AppText variant="meta" tone="muted">
                {label}
              </AppText>
            </View>
          ))}
        </View>
      )}
      {!!story && <AppText tone="soft">{story}</AppText>}
    </Card>
  );
}

/**
 * stacked comes after head or photos in the style arrays, so with large text its column direction
 * wins over their row.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.lg },
  stacked: { flexDirection: 'column', alignItems: 'flex-start' },
  name: { flex: 1 },
  photos: { flexDirection: 'row', gap: space.md },
  photo: { gap: space.xs },
});
