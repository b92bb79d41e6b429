/*
 * Offers candidates to replace a product in the meal and applies the chosen one. Tapping a row
 * only records the choice in the editor's state; the swap waits for the footer button, which is
 * ready once something is chosen. Progress and a note appear above the candidates and do not hide
 * them.
 */
import { View } from 'react-native';
import { ChoiceRow } from '@/ui/ChoiceRow';
import { Notice } from '@/ui/Notice';
import { Sheet } from '@/ui/Sheet';
import { draftItemAmountText } from '../../draft/amountText';
import type { EditorActions, EditorState } from '../../state/editorState';
import { draftReplacementCandidateText } from '../itemTexts';
import { FigureBoxes } from './FigureBoxes';
import { SheetFooter } from './SheetFooter';

interface ReplacementSheetProps {
  /**
   * Null means the sheet is closed. The component still renders then, so reads from it need
   * optional access or a fallback, such as "0 г" for the amount.
   */
  sheet: EditorState['replacementSheet'];
  saving: boolean;
  actions: EditorActions;
}

/**
 * Candidates are matched to the choice by id, not by object, so the mark survives a list that is
 * rebuilt with the same ids.
 */
export function ReplacementSheet({ sheet, saving, actions }: ReplacementSheetProps) {
  return (
    <Sheet
      tall
      open={sheet !== null}
      eyebrow="Замена продукта"
      title={sheet?.source.name || 'Продукт'}
      onClose={actions.clearReplacement}
      footer={
        <SheetFooter
          label="Заменить"
          isReady={!!sheet?.chosen}
          saving={saving}
          onApply={actions.applyReplacement}
          onCancel={actions.clearReplacement}
        />
      }
    >
      <FigureBoxes
        before={{ label: 'Сейчас', value: sheet ? draftItemAmountText(sheet.source) : '0 г' }}
        after={{ label: 'Пересчёт', value: 'по КБЖУ' }}
      />
      {sheet?.loading && <Notice kind="busy" text="Уточняю варианты приготовления…" />}
      {!!sheet?.note && <Notice text={sheet.note} />}
      <View role="radiogroup" aria-label="Варианты замены">
        {sheet?.candidates.map((candidate) => (
          <ChoiceRow
            key={candidate.id}
            name={candidate.name}
            figures={draftReplacementCandidateText(candidate)}
            icon="swap-horizontal"
            isChosen={candidate.id === sheet.chosen?.id}
            onPress={() => actions.chooseReplacement(candidate)}
          />
        ))}
      </View>
    </Sheet>
  );
}
