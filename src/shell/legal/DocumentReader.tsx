/*
 * Shows a legal document in a tall sheet, one text element per line. The plain text is cut at line
 * breaks, and the first numbered heading divides it: what stands before goes into one muted block,
 * the rest goes line by line to Line, which picks a style by matching the patterns below. The
 * layout thus depends on how the texts are numbered.
 */
import { StyleSheet } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Sheet } from '@/ui/Sheet';
import { space } from '@/ui/theme';
import { LEGAL_DOCUMENTS, type LegalDocumentKey } from './legalDocuments';

/**
 * "1. Terms" is a heading because a space follows the dot. "1.2. Terms" has a digit there, so it
 * matches CLAUSE instead.
 */
const SECTION_HEADING = /^\d+\. /;
const CLAUSE = /^\d+\.\d/;
const SECTION_BREAK = /^_+$/;

interface DocumentReaderProps {
  documentKey: LegalDocumentKey;
  open: boolean;
  onClose: () => void;
}

export function DocumentReader({ documentKey, open, onClose }: DocumentReaderProps) {
  const { title, content } = LEGAL_DOCUMENTS[documentKey];
  // In Russian a line never begins with a dash.
  const lines = content.replaceAll(' —', '\u00A0—').split(/\n+/);
  const bodyStart = lines.findIndex((line) => SECTION_HEADING.test(line));
  return (
    <Sheet
      tall
      open={open}
      title={title}
      onClose={onClose}
      footer={<Button label="Понятно" onPress={onClose} />}
    >
      {bodyStart > 0 && (
        <AppText variant="small" tone="muted">
          {lines.slice(0, bodyStart).join('\n')}
        </AppText>
      )}
      {lines.slice(bodyStart).map((line, index) => (
        <Line key={index} text={line} />
      ))}
    </Sheet>
  );
}

/** Each line is a text of its own, so that a screen reader can step through clauses and jump between sections. */
function Line({ text }: { text: string }) {
  if (SECTION_HEADING.test(text)) {
    return (
      <AppText variant="bodyStrong" tone="accent" role="heading" aria-level={2} style={styles.heading}>
        {text}
      </AppText>
    );
  }
  if (SECTION_BREAK.test(text)) {
    return (
      <AppText aria-hidden variant="small" tone="muted">
        {text}
      </AppText>
    );
  }
  // A line without a clause number counts as an item of the clause above: it is indented and
  // pulled up closer to it.
  return (
    <AppText tone="soft" style={!CLAUSE.test(text) && styles.listItem}>
      {text}
    </AppText>
  );
}

const styles = StyleSheet.create({
  heading: { marginTop: space.sm },
  listItem: { marginTop: -space.xs, paddingLeft: space.lg },
});
