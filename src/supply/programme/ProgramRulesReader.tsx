import { DocumentReader } from '@/ui/DocumentReader';
import { useLargeText } from '@/ui/useLargeText';
import { getSupplyProgramDocument } from './supplyProgramDocument';

interface ProgramRulesReaderProps {
  /** What the item's answer calls them. The text is always the app's own. */
  rules: { title: string; version: string };
  open: boolean;
  onClose: () => void;
}

/** Brings the whole text along: load it when the rules are first opened. */
export function ProgramRulesReader({ rules, open, onClose }: ProgramRulesReaderProps) {
  const document = getSupplyProgramDocument();
  const largeText = useLargeText();
  return (
    <DocumentReader
      open={open}
      // The whole name would leave enlarged text no room, and the text begins with it.
      title={largeText ? 'Положение' : rules.title || document.title}
      eyebrow={`Версия: ${rules.version || document.version}`}
      text={document.content}
      selectable
      onClose={onClose}
    />
  );
}
