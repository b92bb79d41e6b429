/*
 * Shows a target in one of two forms: a replacement, with the candidates and a removal button
 * under them, or a removal alone, with a notice and that button in the footer. It writes nothing
 * itself; presses go to the edits store, which closes the sheet by clearing `target`. During a
 * write, closing, cancelling and removing are disabled.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Divider } from '@/ui/Divider';
import { Notice } from '@/ui/Notice';
import { Sheet } from '@/ui/Sheet';
import { radius, space, surfaces } from '@/ui/theme';
import { hasSupplyHint } from '../rowTexts';
import { CandidateList } from './CandidateList';
import type { ProductEdits, ProductEditsState } from './createProductEdits';
import type { ReplacementTarget } from './replacementTarget';

interface ReplacementSheetProps {
  state: ProductEditsState;
  /**
   * Comes from the list store, not from `state`, and holds back the removal button only.
   */
  isRemovalBlocked: boolean;
  edits: ProductEdits;
}

export function ReplacementSheet({ state, isRemovalBlocked, edits }: ReplacementSheetProps) {
  const { target, isBusy, candidates, selected, errorText } = state;
  const removalOnly = !!target?.removalOnly;
  // One button for two places. In the removal form the sheet itself is the question, so a press
  // removes at once; beside the candidates it goes through an alert first.
  const remove = (
    <Button
      variant="danger"
      label="Удалить"
      disabled={isBusy || isRemovalBlocked}
      onPress={removalOnly ? edits.removeProduct : edits.confirmProductRemoval}
    />
  );
  // An error is shown here once there are candidates and by `CandidateList` while there are none,
  // so the same text never stands twice.
  const footer = (
    <>
      {/* Here it stays in sight, wherever in a long list the choice was made. */}
      {candidates && !!errorText && <Notice kind="error" text={errorText} />}
      <ButtonRow>
        <Button variant="secondary" label="Отмена" disabled={isBusy} onPress={edits.closeReplacement} />
        {removalOnly ? (
          remove
        ) : (
          <Button
            label={isBusy ? 'Применяю' : 'Заменить'}
            busy={isBusy}
            disabled={!selected}
            onPress={edits.applyReplacement}
          />
        )}
      </ButtonRow>
    </>
  );

  return (
    <Sheet
      open={target !== null}
      tall={!removalOnly}
      eyebrow={removalOnly ? 'Удаление продукта' : 'Замена продукта'}
      title={target?.oldFoodName ?? 'Продукт'}
      closeDisabled={isBusy}
      onClose={edits.closeReplacement}
      footer={footer}
    >
      {target?.mode === 'family_base' && <FamilyAmounts target={target} />}
      {target?.removalOnly ? (
        <Notice
          text={
            hasSupplyHint(target.item)
              ? 'Продукт целевой программы нельзя заменить. Его можно удалить только из неподтверждённого рациона.'
              : 'Продукт будет удалён из доступных неподтверждённых приёмов. Уже съеденные приёмы не изменятся.'
          }
        />
      ) : (
        <>
          <CandidateList state={state} edits={edits} />
          {/* Not in the footer, where the thumb goes for «Заменить». */}
          <Divider />
          {remove}
        </>
      )}
    </Sheet>
  );
}

function FamilyAmounts({ target }: { target: ReplacementTarget }) {
  // With 150.4 g editable and 80 g locked the pills read 150 and 80. If the editable amount is 0,
  // the first shows `oldGrams` instead; if nothing is locked, the second is left out.
  const { removalOnly, familyEditableGrams, familyLockedGrams, oldGrams } = target;
  return (
    <View style={styles.pills}>
      <AppText variant="smallStrong" tone="accent" style={styles.pill}>
        {`${removalOnly ? 'Удаляем' : 'Заменяем'} ${Math.round(familyEditableGrams || oldGrams)} г`}
      </AppText>
      {familyLockedGrams > 0 && (
        <AppText variant="smallStrong" tone="muted" style={[styles.pill, styles.locked]}>
          {`Не трогаем ${Math.round(familyLockedGrams)} г`}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  pill: {
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderRadius: radius.control,
    backgroundColor: surfaces.selected,
  },
  locked: { backgroundColor: surfaces.control },
});
