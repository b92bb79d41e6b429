import { ScrollView, StyleSheet, View } from 'react-native';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { Directory } from './createDirectory';
import type { DirectoryMine } from './directoryRecords';

/** What the member has in the directory, in as little room as it takes: the trainers come first. */
export function OwnActions({ mine, directory }: { mine: DirectoryMine; directory: Directory }) {
  const { trainer_active, profile, pending_inquiries, trainer_id, blocked, successes } = mine;
  const largeText = useLargeText();
  return (
    <>
      {(trainer_active || profile) && (
        <EditorAction
          label="Моя карточка тренера ↗"
          badge={pending_inquiries}
          onPress={() => directory.open('profile')}
        />
      )}
      <View style={styles.actions}>
        {!trainer_active && (
          <Button variant="secondary" compact label="Мои запросы ↗" onPress={() => directory.open('inbox')} />
        )}
        {!!trainer_id && !blocked && (
          <Button
            variant="secondary"
            compact
            label="Поделиться своим результатом ↗"
            onPress={() => directory.openSuccess(null)}
          />
        )}
      </View>
      {successes.length > 0 && (
        <View>
          <AppText variant="meta" tone="muted">
            Мои публикации
          </AppText>
          <ScrollView
            horizontal={!largeText}
            tabIndex={0}
            showsHorizontalScrollIndicator={false}
            contentContainerStyle={styles.successes}
          >
            {successes.map((success) => (
              <Button
                key={success.publication_id}
                variant="quiet"
                compact
                label={`${success.title} · ${success.published ? 'опубликовано' : 'скрыто'}`}
                onPress={() => directory.openSuccess(success)}
              />
            ))}
          </ScrollView>
        </View>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  successes: { gap: space.sm },
});
