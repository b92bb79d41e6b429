/*
 * Shows the statement and, over it, one legal document opened from a link in the text. Both
 * readers follow the `window` field of the application state: opening a document moves it to
 * "document", closing that returns it to "statement", and closing the statement sets it to "none".
 */
import { Button } from '@/ui/Button';
import { DocumentReader } from '@/ui/DocumentReader';
import { EmptyState } from '@/ui/EmptyState';
import { Loading } from '@/ui/Loading';
import { InlineLink } from '../InlineLink';
import type { Application, ApplicationState } from './createApplication';
import { MEMBERSHIP_MANIFEST_TEXT } from './manifest';
import { type DocumentLinks, statementRuns } from './statementRuns';

interface StatementWindowsProps {
  application: Application;
  state: ApplicationState;
  onRetry: () => void;
}

/**
 * Runs with a document code become links and the rest stay plain strings. The index is the key
 * because one label may occur several times in a text.
 */
function renderStatementWithLinks(text: string, links: DocumentLinks, open: (code: string) => void) {
  return statementRuns(text, links).map(({ text: run, documentCode }, index) =>
    documentCode ? <InlineLink key={index} label={run} onPress={() => open(documentCode)} /> : run,
  );
}

export function StatementWindows({ application, state, onRetry }: StatementWindowsProps) {
  const { window, statement, document } = state;
  // Until the statement is ready its text is empty, and the placeholder shows either the loading
  // or the failure with a retry.
  const { text, links } = statement.kind === 'ready' ? statement : { text: '', links: [] };
  // The statement counts as open while the document is up, so going back needs no new load.
  return (
    <>
      <DocumentReader
        open={window !== 'none'}
        title="Заявление"
        preface={MEMBERSHIP_MANIFEST_TEXT}
        text={text}
        renderText={(line) => renderStatementWithLinks(line, links, application.openDocument)}
        placeholder={
          (statement.kind === 'loading' && <Loading text="Загружаем полное заявление…" />) ||
          (statement.kind === 'failed' && (
            <EmptyState icon="file-document-outline" title={statement.text}>
              <Button variant="secondary" icon="refresh" label="Попробовать ещё раз" onPress={onRetry} />
            </EmptyState>
          ))
        }
        onClose={application.closeStatement}
      />
      <DocumentReader
        open={window === 'document'}
        title={document.title}
        text={document.content || 'Текст документа недоступен.'}
        buttonLabel="Назад к заявлению"
        onClose={application.closeDocument}
      />
    </>
  );
}
