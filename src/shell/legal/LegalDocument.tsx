/*
 * Looks up a legal document's title and text by its key and hands both to the shared reader; the
 * caller keeps the open state.
 */
import { DocumentReader } from '@/ui/DocumentReader';
import { LEGAL_DOCUMENTS, type LegalDocumentKey } from './legalDocuments';

interface LegalDocumentProps {
  documentKey: LegalDocumentKey;
  open: boolean;
  onClose: () => void;
}

export function LegalDocument({ documentKey, open, onClose }: LegalDocumentProps) {
  const { title, content } = LEGAL_DOCUMENTS[documentKey];
  return <DocumentReader open={open} title={title} text={content} buttonLabel="Понятно" onClose={onClose} />;
}
