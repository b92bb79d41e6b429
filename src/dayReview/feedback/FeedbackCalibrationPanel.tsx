/*
 * Shows how the member has rated the reading and turns presses into `onPick` calls. What is marked
 * is derived on each render from `feedback` and `value` through `chosenOf`; local state holds just
 * the open gate, a rating still waiting for its reason, and the reason last pressed. A hit or a
 * delivery choice is sent at once, while the other two ratings first open the reasons and go out
 * with one of them. While `submitting` is set, the radios and the gate are disabled, so one choice
 * is on its way at a time.
 */
import { useEffect, useRef, useState } from 'react';
import { type ScrollView, StyleSheet, View } from 'react-native';
import { reducedMotion } from '@/platform/reducedMotion';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { ReviewFeedback } from '../records/reviewFeedback';
import { Gate } from '../reading/Gate';
import { Prose } from '../reading/Prose';
import { SectionHeading } from '../reading/ReadingSection';
import {
  ACCURACY_CHOICES,
  type CalibrationChoice,
  chosenOf,
  DELIVERY_CHOICES,
  missReasons,
} from './calibrationChoices';
import { feedbackAfterword, feedbackReceipt, type Receipt } from './feedbackAnswers';
import type { Accuracy, FeedbackChoice, FeedbackDetails, MissReason } from './feedbackChoices';
import { VoiceMemoryPanel, type VoiceProfile } from './VoiceMemoryPanel';

interface FeedbackCalibrationPanelProps {
  /** The latest choice; empty before the first. */
  value: string;
  /**
   * Null until a rating is stored. Where it has an answer of some kind, that answer goes before
   * `value`.
   */
  feedback: ReviewFeedback | null;
  /** The choice that is being sent. */
  submitting: FeedbackChoice | null;
  profile: VoiceProfile;
  /**
   * `details` comes with a reason for "partial" or "miss"; a hit and the delivery choices are sent
   * without it.
   */
  onPick: (choice: FeedbackChoice, details?: FeedbackDetails) => void;
}

/** A phone that is told to scroll right after a render stops at the old height. */
const SETTLE_MS = 80;

/**
 * Where the member says whether the reading fits, why not, and how the next ones should speak. Scrolls by itself: give
 * it a panel whose own `scroll` is off.
 */
export function FeedbackCalibrationPanel({
  value,
  feedback,
  submitting,
  profile,
  onPick,
}: FeedbackCalibrationPanelProps) {
  const [isDeliveryOpen, setIsDeliveryOpen] = useState(false);
  /** "Частично" and "Мимо" are sent only together with a reason. */
  const [unexplained, setUnexplained] = useState<Accuracy | null>(null);
  // `submitting` names the rating but not the reason, so the pressed reason is kept here to know
  // where the spinner belongs.
  const [sentReason, setSentReason] = useState<MissReason | null>(null);
  const scroller = useRef<ScrollView>(null);
  // A ref, because the layout callback writes it and the timer reads it; neither needs another
  // render.
  const reasonsTop = useRef(0);

  // A reason is now all that is missing, and on a small phone the reasons are below the edge.
  useEffect(() => {
    // Opening the panel on a stored miss leaves this null, so the reasons show without the panel
    // scrolling to them by itself.
    if (!unexplained) return;
    // Position and motion setting are read when the timer fires, not at the press, since the
    // reasons may not have been laid out before.
    const toReasons = () =>
      scroller.current?.scrollTo({ y: reasonsTop.current, animated: !reducedMotion.get() });
    const timer = setTimeout(toReasons, SETTLE_MS);
    // Pressing "Частично" and then "Попало" within 80 ms cancels the scroll; going on to "Мимо"
    // instead starts the wait again. It also stops the timer when the panel goes away.
    return () => clearTimeout(timer);
  }, [unexplained]);

  // `||` lets an empty stored value fall back to the latest choice as well.
  const lastValue = feedback?.last_value || value;
  const chosen = chosenOf(feedback, value);
  const receipt = feedbackReceipt(lastValue, chosen.reason);
  // The rating that the reasons belong to. A fresh press wins: stored "miss" and pressed "partial"
  // gives "partial". With nothing pressed, a stored "miss" stays open for another reason, while a
  // stored "hit" or no rating at all hides the reasons.
  const explained = unexplained ?? (chosen.accuracy === 'hit' ? null : chosen.accuracy);
  // The empty array drops a kind that is not chosen. Tone "calm" without a depth gives the one
  // entry "Спокойнее"; with neither, the gate shows its invitation.
  const delivery = [chosen.tone, chosen.depth].flatMap(
    (choice) => DELIVERY_CHOICES.find((entry) => entry.value === choice) ?? [],
  );

  // Used for a hit and for delivery choices. Both drop a rating that still waits for its reason,
  // so "Частично" followed by "Мягче" sends the tone alone, and the reasons close unless a stored
  // rating keeps them open.
  function pick(choice: FeedbackChoice) {
    setUnexplained(null);
    onPick(choice);
  }

  // The accuracy radios are marked from the stored or latest choice, not from `unexplained`: a
  // press that still lacks its reason opens the reasons but is not shown as chosen. The reasons
  // get a spinner only when the rating being sent is theirs; for another choice they are disabled
  // without one.
  return (
    <Body bottomInset={0} scrollRef={scroller}>
      <SectionHeading icon="tune-variant" kicker="настройка карты" title="Похоже на твой день?" />
      <Prose>{feedbackAfterword(lastValue)}</Prose>
      {receipt && <ReceiptNote {...receipt} />}
      <VoiceMemoryPanel profile={profile} />

      <Choices
        label="Похоже на твой день?"
        options={ACCURACY_CHOICES}
        chosen={[chosen.accuracy]}
        busy={submitting}
        disabled={!!submitting}
        onPress={(choice) => (choice === 'hit' ? pick(choice) : setUnexplained(choice))}
      />

      <Gate
        open={isDeliveryOpen}
        icon={DELIVERY_CHOICES.find((entry) => entry.value === chosen.tone)?.icon ?? 'tune-vertical'}
        text={
          delivery.length
            ? `Подача: ${delivery.map(({ label }) => label).join(' · ')}`
            : 'Настроить тон и глубину'
        }
        hint="Это отдельная настройка и она не заменяет ответ «попало / мимо»."
        label={isDeliveryOpen ? 'Скрыть настройки тона и глубины' : 'Открыть настройки тона и глубины'}
        disabled={!!submitting}
        onPress={() => setIsDeliveryOpen(!isDeliveryOpen)}
      />
      {isDeliveryOpen && (
        <Choices
          label="Тон и глубина"
          options={DELIVERY_CHOICES}
          chosen={[chosen.tone, chosen.depth]}
          busy={submitting}
          disabled={!!submitting}
          brief
          onPress={pick}
        />
      )}

      {!!explained && (
        <Appear
          style={styles.reasons}
          onLayout={({ nativeEvent }) => (reasonsTop.current = nativeEvent.layout.y)}
        >
          <SectionHeading
            icon="map-marker-question-outline"
            kicker="что не совпало?"
            note="выбери одну причину, чтобы карта уточнила следующий похожий вывод"
          />
          <Choices
            label="Что не совпало?"
            options={missReasons}
            chosen={[chosen.reason]}
            busy={submitting === explained ? sentReason : null}
            disabled={!!submitting}
            onPress={(reason_code) => {
              // Set before `onPick`, so the spinner has its place once `submitting` equals
              // `explained`.
              setSentReason(reason_code);
              // `explained` and not `unexplained`, which is null when the reason of a stored
              // rating is being changed.
              onPick(explained, { reason_code });
            }}
          />
        </Appear>
      )}
    </Body>
  );
}

/**
 * `Value` ties the options to `onPress`, so a group of reasons cannot hand over a rating.
 */
interface ChoicesProps<Value> {
  /** Spoken name of the whole choice. */
  label: string;
  options: CalibrationChoice<Value>[];
  /**
   * A list, because tone and depth are marked at the same time within one group. An undefined
   * entry marks nothing.
   */
  chosen: (string | undefined)[];
  /** The one that is being sent. */
  busy: string | null;
  /**
   * Apart from `busy`, since the reasons must also be blocked while a choice of another group is
   * being sent.
   */
  disabled: boolean;
  /** Without hints, three to a line. */
  brief?: boolean;
  onPress: (value: Value) => void;
}

function Choices<Value extends string>({
  label,
  options,
  chosen,
  busy,
  disabled,
  brief,
  onPress,
}: ChoicesProps<Value>) {
  const largeText = useLargeText();
  // These are starting widths that grow to fill the line. Three times 28% leaves room for the gaps
  // and a fourth does not fit; 40% gives two to a line. Large text puts each choice on its own
  // line, brief or not.
  const width = largeText ? styles.whole : brief ? styles.third : styles.half;
  return (
    <View role="radiogroup" aria-label={label} style={styles.choices}>
      {options.map((option) => {
        const isChosen = chosen.includes(option.value);
        // `busy` may belong to another group. With "calm" on its way no accuracy radio matches, so
        // that whole group fades to 0.52 and shows no spinner.
        const isBusy = option.value === busy;
        const tone = isChosen ? 'accent' : 'soft';
        return (
          <Tappable
            key={option.value}
            role="radio"
            aria-checked={isChosen}
            aria-busy={isBusy}
            disabled={disabled}
            onPress={() => onPress(option.value)}
            style={[styles.choice, width, isChosen && selectedLook, { opacity: busy && !isBusy ? 0.52 : 1 }]}
            pressedStyle={styles.pressed}
          >
            {isBusy ? <Spinner /> : <Icon name={option.icon} tone={tone} />}
            <AppText variant="smallStrong" tone={tone}>
              {option.label}
            </AppText>
            {!brief && (
              <AppText variant="meta" tone="muted">
                {option.hint}
              </AppText>
            )}
          </Tappable>
        );
      })}
    </View>
  );
}

const { red, green, violet, champagne } = vmPremiumTheme.colors;

/**
 * Has a look for each tone of a `Receipt`; a new tone there needs an entry here, or `ReceiptNote`
 * has nothing to take its colours from.
 */
const RECEIPT_LOOKS = {
  red: { color: red, border: 'rgba(231,210,168,0.30)', fill: 'rgba(255,48,56,0.16)' },
  green: { color: green, border: 'rgba(109,217,141,0.34)', fill: 'rgba(109,217,141,0.18)' },
  violet: { color: violet, border: 'rgba(183,140,255,0.30)', fill: 'rgba(183,140,255,0.16)' },
  champagne: { color: champagne, border: 'rgba(231,210,168,0.30)', fill: 'rgba(231,210,168,0.16)' },
};

function ReceiptNote({ title, body, next, icon, tone }: Receipt) {
  const { color, border, fill } = RECEIPT_LOOKS[tone];
  // A polite live region: a screen reader tells the changed receipt without interrupting what it
  // is saying.
  return (
    <View role="status" aria-live="polite" style={[styles.receipt, { borderColor: border }]}>
      <View style={styles.receiptTitle}>
        <View style={[styles.receiptIcon, { backgroundColor: fill }]}>
          <Icon name={icon} size={18} color={color} />
        </View>
        <AppText variant="eyebrow" color={color} style={styles.flexible}>
          {title}
        </AppText>
      </View>
      <Prose>{body}</Prose>
      <AppText variant="small" tone="muted">
        {next}
      </AppText>
    </View>
  );
}

/**
 * `flexGrow` in `choice` works together with the three basis widths below it: the basis decides
 * how many fit on a line, growth fills what is left.
 */
const styles = StyleSheet.create({
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  choice: {
    flexGrow: 1,
    justifyContent: 'flex-start',
    gap: space.xs,
    padding: space.md,
    borderWidth: 1,
    borderRadius: radius.row,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
  half: { flexBasis: '40%' },
  third: { flexBasis: '28%' },
  whole: { flexBasis: '100%' },
  pressed: { backgroundColor: surfaces.selected },
  reasons: { gap: space.lg },
  receipt: { gap: space.xs, padding: space.md, borderWidth: 1, borderRadius: radius.row },
  receiptTitle: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  receiptIcon: { padding: 6, borderRadius: radius.pill },
  flexible: { flex: 1 },
});
