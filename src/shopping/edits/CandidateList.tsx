/*
 * Draws the search field, the notices and the radio rows of foods from the edits state, and sends
 * typing and taps back to the edits store. It keeps no state of its own. Null `candidates` mean
 * that there is no answer yet, so the notices about missing variants wait for one.
 */
import { View } from 'react-native';
import { readRecord } from '@/lib/read';
import { ChoiceRow } from '@/ui/ChoiceRow';
import { Notice } from '@/ui/Notice';
import { SearchField } from '@/ui/SearchField';
import { fmtMacro } from '../rowTexts';
import { type ReplacementFood, shownCandidates } from './candidates';
import type { ProductEdits, ProductEditsState } from './createProductEdits';

function macroLine({ per100 }: ReplacementFood): string {
  // Each macro is read under its short key first, then its long one. A 0 counts as a value: `{ p:
  // 0, protein: 5 }` passes 0 on, not 5.
  const { p, protein, f, fat, c, carbs } = readRecord(per100);
  return `Б ${fmtMacro(p ?? protein)} · Ж ${fmtMacro(f ?? fat)} · У ${fmtMacro(c ?? carbs)}`;
}

export function CandidateList({ state, edits }: { state: ProductEditsState; edits: ProductEdits }) {
  const { candidates, search, selected, errorText, isBusy, isLoadingCandidates } = state;
  // When this is empty, the length of `candidates` tells a search without a match from an answer
  // that had nothing to offer.
  const shown = shownCandidates(candidates ?? [], search);
  return (
    <>
      <SearchField label="Поиск замены" editable={!isBusy} value={search} onChangeText={edits.setSearch} />
      {!candidates && !!errorText && <Notice kind="error" text={errorText} />}
      {isLoadingCandidates && <Notice kind="busy" text="Загружаю разрешённые варианты" />}
      {candidates && shown.length === 0 && (
        <Notice
          text={
            candidates.length > 0
              ? 'Нет разрешённых вариантов замены.'
              : 'Для этого продукта пока нет сухих или сырых вариантов замены.'
          }
        />
      )}
      <View role="radiogroup" aria-label="Варианты замены">
        {shown.map((food) => (
          <ChoiceRow
            key={food.id}
            name={food.name}
            figures={macroLine(food)}
            icon="swap-horizontal"
            isChosen={food.id === selected?.id}
            disabled={isBusy}
            onPress={() => edits.select(food)}
          />
        ))}
      </View>
    </>
  );
}
