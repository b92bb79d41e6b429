/*
 * Offers the member's ways into their own part of the directory: the trainer card, sent requests,
 * sharing a result, and the stories already written. Which of them appear follows from mine alone,
 * and each press is handed to the directory, which opens the matching view.
 */
import { StyleSheet, View } from 'react-native';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { space } from '@/ui/theme';
import type { Directory } from './createDirectory';
import type { DirectoryMine } from './directoryRecords';
import { Strip } from './Strip';

/** What the member has in the directory, in as little room as it takes: the trainers come first. */
export function OwnActions({ mine, directory }: { mine: DirectoryMine; directory: Directory }) {
  // A profile is enough for the card button even when trainer_active is false, so a trainer who is
  // no longer active can still reach the card.
  const { trainer_active, profile, pending_inquiries, trainer_id, blocked, successes } = mine;
  // Sharing needs a present trainer and no block. For an active trainer without a trainer of their
  // own both buttons drop out, and the condition below then leaves out the whole strip. Existing
  // stories stay reachable either way, as their list doesn't depend on this.
  const mayShare = !!trainer_id && !blocked;
  return (
    <>
      {(trainer_active || profile) && (
        <EditorAction
          label="Моя карточка тренера ↗"
          badge={pending_inquiries}
          onPress={() => directory.open('profile')}
        />
      )}
      {(!trainer_active || mayShare) && (
        <Strip>
          {!trainer_active && <Action label="Мои запросы ↗" onPress={() => directory.open('inbox')} />}
          {mayShare && (
            <Action label="Поделиться своим результатом ↗" onPress={() => directory.openSuccess(null)} />
          )}
        </Strip>
      )}
      {successes.length > 0 && (
        <View style={styles.successes}>
          <AppText variant="meta" tone="muted">
            Мои публикации
          </AppText>
          <Strip>
            {successes.map((success) => (
              <Action
                key={success.publication_id}
                label={`${success.title} · ${success.published ? 'опубликовано' : 'скрыто'}`}
                onPress={() => directory.openSuccess(success)}
              />
            ))}
          </Strip>
        </View>
      )}
    </>
  );
}

const Action = (button: { label: string; onPress: () => void }) => (
  <Button variant="secondary" compact {...button} />
);

const styles = StyleSheet.create({ successes: { gap: space.xs } });
