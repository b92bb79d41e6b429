import { DocumentReader } from '@/ui/DocumentReader';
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
  return (
    <DocumentReader
      open={open}
      title={rules.title || document.title}
      eyebrow={`Версия: ${rules.version || document.version}`}
      text={document.content}
      selectable
      onClose={onClose}
    />
  );
}
