/*
 * Edits a member's public story about their trainer and publishes or hides it. The fields live in
 * a kept form whose place is made of the owner, the publication and its revision; save trims them,
 * sends them to '/success' and passes a confirmed change to onSaved. A failed attempt leaves the
 * form as it is and shows the message in the footer. Consent is held apart from the kept form, and
 * publishing depends on it, while hiding doesn't.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { Checkbox } from '@/ui/Checkbox';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { successForm } from './directoryForm';
import { DirectoryPhotoPicker } from './DirectoryPhotoPicker';
import type { DirectoryMine, DirectorySuccess } from './directoryRecords';
import { FormFooter } from './FormFooter';
import type { ConfirmedChange } from './mutateDirectory';
import { useDirectorySend } from './useDirectorySend';

interface DirectorySuccessFormProps {
  owner: string;
  mine: DirectoryMine;
  /** Null for a new one. Give the form a key made of it. */
  success: DirectorySuccess | null;
  /** A result has got no answer: what it says can't be changed any more. */
  isWaiting: boolean;
  /**
   * Called only when the send has returned a confirmed change, never after a failed attempt.
   */
  onSaved: (confirmed: ConfirmedChange) => void;
}

/**
 * The part of a publication the member edits. Its id, revision and trainer stay outside, since
 * save takes them from the record and not from the form.
 */
type Story = Pick<
  DirectorySuccess,
  'display_name' | 'title' | 'story' | 'before_photo_id' | 'after_photo_id'
>;

const NEW: Story = { display_name: '', title: '', story: '', before_photo_id: null, after_photo_id: null };

/** What a member chooses to show of their way with a trainer. */
export function DirectorySuccessForm({
  owner,
  mine,
  success,
  isWaiting,
  onSaved,
}: DirectorySuccessFormProps) {
  // For a new story the defaults apply: no id, revision 0 and the member's present trainer. An
  // existing one keeps the trainer it was written about, even if the member has since changed to
  // another.
  const { publication_id = '', revision = 0, trainer_id = mine.trainer_id } = success ?? {};
  // The revision is part of the place, so a draft typed over revision 3 is not taken up as a draft
  // of revision 4.
  const { form, change } = useKeptForm<Story>(successForm(owner, publication_id, revision), success ?? NEW);
  // Plain state on purpose of the consent: it starts unticked on each mount, even when the texts
  // come back from the kept form or the story is already public.
  const [isAllowed, setAllowed] = useState(false);
  const { busy, message, send } = useDirectorySend(owner, 'Не удалось сохранить.');
  const isLocked = busy || isWaiting;
  const largeText = useLargeText();
  // Publishing needs consent, a name and a title that aren't blank, and a member who isn't
  // blocked. The story must also be about the present trainer: one written about trainer A can't
  // be published once mine.trainer_id is B or null. Story and photos may stay empty.
  const mayPublish =
    isAllowed &&
    !!form.display_name.trim() &&
    !!form.title.trim() &&
    !mine.blocked &&
    !!mine.trainer_id &&
    trainer_id === mine.trainer_id;

  // Serves both buttons, with published telling them apart. Hiding sends the form's current texts
  // and photos too. It isn't held to mayPublish, so a member who has left the trainer or is
  // blocked can still withdraw a story.
  async function save(published: boolean) {
    // request_id is made anew on each call, whereas publication_id is made only for a new story;
    // an existing id is passed on, so the same publication is changed. base_revision names the
    // revision the edit started from.
    const confirmed = await send('/success', {
      request_id: crypto.randomUuid(),
      base_revision: revision,
      publication_id: publication_id || crypto.randomUuid(),
      trainer_id,
      display_name: form.display_name.trim(),
      title: form.title.trim(),
      story: form.story.trim(),
      before_photo_id: form.before_photo_id,
      after_photo_id: form.after_photo_id,
      published,
      publication_consent: 'public_success_v1',
    });
    if (confirmed) onSaved(confirmed);
  }

  return (
    <Body
      bottomInset={0}
      footer={
        <FormFooter message={message}>
          <EditorAction
            variant="primary"
            label="Опубликовать результат"
            busy={busy}
            disabled={!mayPublish}
            onPress={() => void save(true)}
          />
        </FormFooter>
      }
    >
      <AppText variant="subheading" role="heading" aria-level={2}>
        Мой результат с тренером
      </AppText>
      <AppText variant="small" tone="muted">
        Вы сами выбираете, что показать. Замеры и фотографии из личных отчётов сюда не переносятся.
      </AppText>
      <EditorInput
        label="Публичное имя"
        maxLength={60}
        value={form.display_name}
        disabled={isLocked}
        onChange={(text) => change({ display_name: text })}
      />
      <EditorInput
        label="Что получилось"
        maxLength={100}
        value={form.title}
        disabled={isLocked}
        onChange={(text) => change({ title: text })}
      />
      <EditorInput
        multiline
        label="Ваша история и параметры — по желанию"
        maxLength={2000}
        value={form.story}
        disabled={isLocked}
        onChange={(text) => change({ story: text })}
      />
      <View style={[styles.photos, largeText && styles.stacked]}>
        <View style={!largeText && styles.half}>
          <DirectoryPhotoPicker
            owner={owner}
            label="До"
            id={form.before_photo_id}
            disabled={isLocked}
            onChange={(id) => change({ before_photo_id: id })}
          />
        </View>
        <View style={!largeText && styles.half}>
          <DirectoryPhotoPicker
            owner={owner}
            label="После"
            id={form.after_photo_id}
            disabled={isLocked}
            onChange={(id) => change({ after_photo_id: id })}
          />
        </View>
      </View>
      <Checkbox
        label="Разрешаю публично показывать выбранные фото, имя и историю в карточке тренера. Публикацию можно убрать."
        checked={isAllowed}
        onChange={setAllowed}
      />
      {success?.published && (
        <EditorAction
          variant="quiet"
          label="Убрать из публичных результатов"
          disabled={busy}
          onPress={() => void save(false)}
        />
      )}
    </Body>
  );
}

/**
 * Side by side, the two pickers share the width equally through half. With large text they stand
 * in a column, and half is left out there.
 */
const styles = StyleSheet.create({
  photos: { flexDirection: 'row', gap: space.md },
  stacked: { flexDirection: 'column' },
  half: { flex: 1 },
});
