/*
 * Shows where a member stands with the programme's terms and opens a side panel to read and accept
 * them. The line under the entry comes from the role summary passed in, while the panel's content
 * comes from useProgramTerms, which is told whether the panel is open. Once loaded, the terms end
 * either in two consents with a confirming action in the footer, or in a sentence that says why
 * there is nothing to confirm. An error offers to close the panel, so that the next opening starts
 * over.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type ProgramTermsState, visibleProgramTermsIntro } from '@/coaching/clients/programTerms';
import { EditorAction } from '@/coaching/kit/EditorAction';
import type { CoachingRole } from '@/coaching/mode/coachingRole';
import { formatDay, isLocalDay } from '@/lib/localDay';
import { readMoment } from '@/lib/moments';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Checkbox } from '@/ui/Checkbox';
import { DocumentPassage } from '@/ui/DocumentReader';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { ProfileSidePanel } from '@/ui/ProfileSidePanel';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { useProgramTerms } from './useProgramTerms';

interface NativeProgramTermsProps {
  owner: string;
  /**
   * Known before the panel opens and holds no documents; those arrive as terms.
   */
  summary: CoachingRole['program_terms'];
  /** The member's role is no longer what `summary` says. */
  onAccepted: () => void;
}

/** Where the member stands with the trainer programme's terms, and the way to read and accept them. */
export function NativeProgramTerms({ owner, summary, onAccepted }: NativeProgramTermsProps) {
  const [isOpen, setOpen] = useState(false);
  // The isKnown answer comes from the role summary and not from the loaded terms.
  const program = useProgramTerms(owner, isOpen, { isKnown: () => summary.accepted, onAccepted });
  const { terms, error, pending, isLoading, isSending } = program;
  const close = () => setOpen(false);
  // Built once and placed in one of two spots: in the footer beside the action when the terms can
  // be accepted, else at the top of the panel, as there is no footer then. The double negation
  // turns an empty error into false, so no bare string lands among the views.
  const failure = !!error && (
    <Notice kind="error" text={error} action={{ label: 'Закрыть и загрузить заново', onPress: close }} />
  );
  // False until the terms have arrived, which also keeps the footer away during the first load.
  const isAcceptable = !!terms && !terms.accepted && terms.can_accept;
  // A waiting confirmation needs no ticks: the boxes are locked while it waits, so asking for them
  // would leave the action disabled for good.
  const isReady = pending !== null || (program.hasAccepted && program.hasTakenInstruction);

  return (
    <View style={styles.entry}>
      <EditorAction
        label={summary.required ? 'Принять новые условия программы' : 'Условия целевой программы'}
        onPress={() => setOpen(true)}
      />
      <AppText variant="small" tone="muted">
        {statusOf(summary)}
      </AppText>
      <ProfileSidePanel
        open={isOpen}
        eyebrow="ТРЕНЕРСКАЯ"
        title="Условия программы"
        onClose={close}
        footer={
          isAcceptable && (
            <>
              {failure}
              <EditorAction
                variant="primary"
                label={pending ? 'Проверить подтверждение' : 'Принять условия и задание'}
                busy={isSending}
                disabled={isLoading || !isReady}
                onPress={() => void program.confirm()}
              />
            </>
          )
        }
      >
        {!isAcceptable && failure}
        {!terms && isLoading && <Loading text="Загружаем условия…" />}
        {terms && (
          <>
            <Edition terms={terms} />
            {isAcceptable ? (
              <Consents program={program} document={terms.document} />
            ) : (
              <AppText tone="soft">{endingOf(terms)}</AppText>
            )}
          </>
        )}
      </ProfileSidePanel>
    </View>
  );
}

/**
 * Lists the documents of one edition folded up, and shows the approval card for a published
 * edition alone.
 */
function Edition({ terms: { document, published } }: { terms: ProgramTermsState }) {
  // One id for the whole list, so opening a document folds the one before it; pressing the open
  // one sets null and folds them all.
  const [openId, setOpenId] = useState<string | null>(null);
  // May come out empty, in which case no passage is drawn.
  const intro = visibleProgramTermsIntro(document.intro);
  return (
    <>
      <View style={styles.entry}>
        {!!document.title && <AppText variant="subheading">{document.title}</AppText>}
        <AppText variant="small" tone="muted">{`Редакция: ${document.version}`}</AppText>
      </View>
      {!!intro && <DocumentPassage text={intro} />}
      {published && <Approval {...document.approval} />}
      {document.documents.map(({ id, title, text }) => (
        <Card key={id} contentStyle={styles.document}>
          <Tappable aria-expanded={id === openId} onPress={() => setOpenId(id === openId ? null : id)}>
            <AppText variant="bodyStrong">{`${title} ${id === openId ? '▾' : '▸'}`}</AppText>
          </Tappable>
          {id === openId && (
            <View style={styles.text}>
              <DocumentPassage text={text} />
            </View>
          )}
        </Card>
      ))}
    </>
  );
}

function Approval(approval: ProgramTermsState['document']['approval']) {
  // The names double as React keys below, so they have to differ from one another.
  const lines = [
    ['Орган', approval.authority],
    ['Решение', approval.decision_number],
    ['Дата', dayText(approval.decision_date)],
    ['Начало действия', dayText(approval.effective_at)],
  ];
  // An empty value is spelled out as not filled in, so a gap in the approval stays visible.
  return (
    <Card title="Утверждение" contentStyle={styles.entry}>
      {lines.map(([name, value]) => (
        <AppText key={name} variant="small" tone="soft">{`${name}: ${value || 'не заполнено'}`}</AppText>
      ))}
    </Card>
  );
}

/**
 * Text that is not a local day is shown as it came and does not reach formatDay.
 */
const dayText = (text: string) => (isLocalDay(text) ? formatDay(text) : text);

interface ConsentsProps {
  /**
   * Typed by what the hook returns, so a change there shows up here when types are checked.
   */
  program: ReturnType<typeof useProgramTerms>;
  document: ProgramTermsState['document'];
}

function Consents({ program, document }: ConsentsProps) {
  // A pending confirmation locks both boxes, since what has been sent and not yet answered should
  // not seem open to change.
  const isLocked = program.isLoading || program.isSending || program.pending !== null;
  // Each box writes its own field, so one consent does not tick the other; without a pending
  // confirmation both are needed before the action is enabled.
  return (
    <Card>
      <Checkbox
        label={document.consent_text}
        checked={program.hasAccepted}
        disabled={isLocked}
        onChange={(hasAccepted) => program.change({ hasAccepted })}
      />
      <Checkbox
        label={document.instruction_text}
        checked={program.hasTakenInstruction}
        disabled={isLocked}
        onChange={(hasTakenInstruction) => program.change({ hasTakenInstruction })}
      />
    </Card>
  );
}

function statusOf({ published, accepted }: CoachingRole['program_terms']): string {
  // Comes before accepted, so an unpublished edition is described as prepared whatever the member
  // has agreed to.
  if (!published) return 'Новая редакция подготовлена. Реквизиты утверждения пока не заполнены.';
  return accepted
    ? 'Редакция принята.'
    : 'Подтверждение потребуется перед вступлением или отправкой нового пакета.';
}

/**
 * Used where the terms cannot be accepted now. Acceptance is looked at before publication, the
 * reverse of statusOf, so accepted terms show that even in an unpublished edition.
 */
function endingOf({ accepted, accepted_at, published }: ProgramTermsState): string {
  if (accepted) {
    const moment = readMoment(accepted_at);
    // A missing or unreadable time still leaves the plain statement that the terms were accepted.
    return moment ? `Принято ${moment.day}, ${moment.exactTime}` : 'Принято';
  }
  // What remains is not accepted: a published edition is closed to the member's role, an
  // unpublished one is still a draft.
  return published
    ? 'Принятие недоступно для текущей роли.'
    : 'Это проект. Принятие откроется после утверждения; просмотр не создаёт согласия и не меняет начислений.';
}

const styles = StyleSheet.create({
  entry: { gap: space.xs },
  document: { gap: 0, paddingVertical: space.sm },
  text: { paddingBottom: space.sm },
});
