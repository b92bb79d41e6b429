/*
 * Shows the documents to read, the checkbox that accepts the rules, and the reasons why enrolling
 * isn't possible yet. Gates, stock and acceptance are read from the state, and the only local
 * state is which document is open. Missing gates are held back until the state asks for them,
 * while stock problems appear as soon as a tier is chosen.
 */
import { useState } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Checkbox } from '@/ui/Checkbox';
import { DocumentReader } from '@/ui/DocumentReader';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { radius, space, surfaces, tones, withOpacity } from '@/ui/theme';
import { ProgramRulesReader } from '../../programme/ProgramRulesReader';
import { getSupplyProgramDocument } from '../../programme/supplyProgramDocument';
import type { SupplyItemDetail } from '../../records/supplyItemDetail';
import type { SupplyEnrollmentGate } from '../enrollmentGates';
import { enrollmentIn, type SupplyItemState } from '../itemView';
import { REFUND_TERMS } from './refundTerms';

/**
 * onLayout goes straight to the outer View, which lets the parent learn where the panel starts and
 * scroll to it.
 */
interface SupplyEnrollmentSubmitPanelProps extends Pick<ViewProps, 'onLayout'> {
  state: SupplyItemState;
  detail: SupplyItemDetail;
  /**
   * The checkbox is drawn from state.programRulesAccepted, so its tick follows the store and not
   * the press itself.
   */
  onToggleRules: () => void;
}

/** What the member agrees to, and what is still missing. The button itself stays in sight, in the screen's footer. */
export function SupplyEnrollmentSubmitPanel({
  state,
  detail: { rules },
  onToggleRules,
  onLayout,
}: SupplyEnrollmentSubmitPanelProps) {
  // One value serves both readers, so at most one of them can be open; null closes both.
  const [shown, setShown] = useState<'rules' | 'refund' | null>(null);
  const { gates, tierSelected, stockConfigured, stockAvailable } = enrollmentIn(state);
  // The gates are known from the start, but until showGateErrors is set the list counts as empty.
  // That keeps both the alert and the red frame off a form that was only just opened.
  const missing = state.showGateErrors ? gates.missing : [];
  // Matches the gate by its id; if that id were renamed, the checkbox would no longer be
  // highlighted when acceptance is missing.
  const areRulesMissing = missing.some(({ id }) => id === 'program_rules');
  // Fills in whichever of title and version the loaded rules leave empty, each independently of
  // the other.
  const document = getSupplyProgramDocument();
  const close = () => setShown(null);

  // The two stock messages exclude each other: a position that isn't configured is reported as
  // such, and only a configured one can be called unavailable. Neither is shown without a selected
  // tier.
  return (
    <View style={styles.panel} onLayout={onLayout}>
      <View>
        <DocumentLink
          label={`${rules.title || document.title} • версия ${rules.version || document.version}`}
          onPress={() => setShown('rules')}
        />
        <DocumentLink label={REFUND_TERMS.title} onPress={() => setShown('refund')} />
      </View>
      <View style={[styles.acceptance, areRulesMissing && styles.faulty]}>
        <Checkbox
          label="Да, подтверждаю участие и ознакомление с условиями программы"
          checked={state.programRulesAccepted}
          onChange={onToggleRules}
        />
      </View>
      {missing.length > 0 && <MissingConditions missing={missing} />}
      {tierSelected && !stockConfigured && (
        <Fault text="Для выбранного вкуса и уровня ещё не заведена складская позиция." />
      )}
      {tierSelected && stockConfigured && !stockAvailable && (
        <Fault text="Этот вкус и уровень сейчас недоступны." />
      )}
      {state.membership === 'guest' && (
        <AppText variant="small" tone="muted">
          Чтобы оплачивать продукцию и квоты, нужно оформить статус пайщика.
        </AppText>
      )}

      <ProgramRulesReader rules={rules} open={shown === 'rules'} onClose={close} />
      <DocumentReader
        open={shown === 'refund'}
        title={REFUND_TERMS.title}
        text={REFUND_TERMS.text}
        selectable
        onClose={close}
      />
    </View>
  );
}

/**
 * The label may shrink, so a long title wraps beside the icon instead of running out of the row.
 */
const DocumentLink = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Tappable onPress={onPress} style={styles.link}>
    <Icon name="file-document-outline" tone="accent" />
    <AppText variant="small" tone="accent" style={styles.shrinking}>
      {label}
    </AppText>
  </Tappable>
);

/**
 * Mounted only when something is missing, with the alert role so that screen readers can announce
 * it. The bullet is hidden from them, which leaves just the labels to be read.
 */
const MissingConditions = ({ missing }: { missing: SupplyEnrollmentGate[] }) => (
  <View role="alert" aria-live="polite" style={[styles.missing, styles.faulty]}>
    <AppText variant="smallStrong">Перед подключением проверьте:</AppText>
    {missing.map(({ id, label }) => (
      <View key={id} style={styles.condition}>
        <AppText aria-hidden variant="small" tone="danger">
          •
        </AppText>
        <AppText variant="small" tone="soft" style={styles.shrinking}>
          {label}
        </AppText>
      </View>
    ))}
  </View>
);

const Fault = ({ text }: { text: string }) => (
  <AppText variant="small" tone="danger">
    {text}
  </AppText>
);

/**
 * `acceptance` always has a transparent border of 1, so `faulty` only changes colours and the
 * checkbox doesn't shift. `faulty` has to come later in the style list to win.
 */
const styles = StyleSheet.create({
  panel: { gap: space.md },
  link: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-start', gap: space.sm },
  shrinking: { flexShrink: 1 },
  acceptance: {
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: surfaces.control,
  },
  faulty: { borderColor: withOpacity(tones.danger, 0.45), backgroundColor: surfaces.danger },
  missing: { gap: space.xs, padding: space.md, borderRadius: radius.control, borderWidth: 1 },
  condition: { flexDirection: 'row', gap: space.sm },
});
