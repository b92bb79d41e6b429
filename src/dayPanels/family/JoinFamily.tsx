/*
 * Offers two ways into a family: create a code, or type another's, check it and then join. It
 * keeps no state itself; code and preview come from the panel's store, so they outlast the form
 * while it gives way to the loading line. The preview decides the lower half: without one there is
 * a check button, with one the found group and the join button.
 */
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Divider } from '@/ui/Divider';
import { Notice } from '@/ui/Notice';
import { TextField } from '@/ui/TextField';
import type { FamilyPanelState, FamilyPanelStore } from './createFamilyPanel';

/** For a member without a family: found one, or join another's by its code. */
export function JoinFamily({ family, state }: { family: FamilyPanelStore; state: FamilyPanelState }) {
  // Editing the code clears the preview in `setCode`, so the group on display belongs to the code
  // in the field. An unknown count is null and shows as a dash, while a count of 0 is shown as 0.
  const { isBusy, code, preview } = state;
  return (
    <>
      <Button
        variant={preview ? 'secondary' : 'primary'}
        label={isBusy ? 'Создаю…' : 'Создать код семьи'}
        disabled={isBusy}
        onPress={family.createFamilyInline}
      />
      <Divider />
      <AppText variant="bodyStrong">Войти по коду</AppText>
      <TextField
        label="Код главы группы"
        labelInside
        autoCapitalize="characters"
        autoCorrect={false}
        value={code}
        onChangeText={family.setCode}
      />
      {preview ? (
        <>
          <Notice
            kind="success"
            title="Группа найдена"
            text={`“${preview.title || 'Семья'}”\nАктивных участников: ${preview.activeCount ?? '—'}`}
          />
          <ButtonRow>
            <Button variant="secondary" label="Отмена" onPress={family.dropPreview} />
            <Button label="Присоединиться" disabled={isBusy} onPress={family.joinFamilyInline} />
          </ButtonRow>
        </>
      ) : (
        <Button
          variant="secondary"
          label="Проверить код"
          disabled={isBusy}
          onPress={family.previewFamilyJoinInline}
        />
      )}
    </>
  );
}
