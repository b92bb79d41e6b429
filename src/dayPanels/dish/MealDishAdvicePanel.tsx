/*
 * Shows what the service proposes to cook from one meal's foods, or how the question stands. The
 * outer component chooses between nothing, a waiting notice, an error notice and the advice
 * itself. The advice view has the raw answer turned into texts and sections by `readDishAdvice`,
 * and leaves out the parts that are empty. Opening a recipe, dismissing and applying go out
 * through callbacks, so no state is kept here.
 */
import { StyleSheet, View } from 'react-native';
import type { JsonRecord } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces } from '@/ui/theme';
import type { DishCandidate, MealDishAdvice } from '../planTab';
import { isRecipePatchContractReady } from './patchContracts';
import { readDishAdvice } from './readDishAdvice';

interface MealDishAdvicePanelProps {
  advice: MealDishAdvice | null;
  /**
   * Null and a contract that is not ready look the same to the member: no apply button.
   */
  contract: JsonRecord | null;
  isApplying: boolean;
  /** A dish has been built into the meal. */
  isApplied: boolean;
  onOpenRecipe?: (candidate: DishCandidate) => void;
  onDismiss: () => void;
  onApplyRecipePatch?: (contract: JsonRecord) => void;
}

/**
 * The text explains that the percentage rates how well the foods go together, not their calories
 * or how healthy they are.
 */
function explainScore() {
  alerts.show(
    'Что значит процент?',
    'Это оценка, насколько текущие продукты похожи на нормальное блюдо: сочетаются ли белок, гарнир, овощи, жиры и способ приготовления. Это не процент калорий и не оценка пользы продукта.',
  );
}

/**
 * The order of the checks matters. A repeated question keeps the earlier advice in its record
 * while it loads, and still keeps it after a failure, so `loading` and `error` must both be looked
 * at before `advice`. An answer with nothing in it leaves `advice` null, and then nothing is
 * drawn.
 */
export function MealDishAdvicePanel({ advice: state, ...panel }: MealDishAdvicePanelProps) {
  if (!state) return null;
  if (state.loading) {
    return (
      <Told
        eyebrow="Собираю блюдо"
        text="Проверяю сочетание продуктов и ищу нормальную кулинарную сборку."
        isBusy
      />
    );
  }
  if (state.error) return <Told eyebrow="Не удалось собрать блюдо" text={state.error} />;
  return state.advice && <Advice advice={state.advice} {...panel} />;
}

/**
 * One layout serves both waiting and failure: `isBusy` brings the spinner and the accent tone, and
 * without it the heading takes the danger tone. The polite live region lets a screen reader
 * announce the text without interrupting what it is saying.
 */
function Told({ eyebrow, text, isBusy }: { eyebrow: string; text: string; isBusy?: boolean }) {
  return (
    <View role="status" aria-live="polite" style={[styles.panel, styles.told]}>
      {isBusy && <Spinner />}
      <View style={styles.words}>
        <AppText variant="eyebrow" tone={isBusy ? 'accent' : 'danger'}>
          {eyebrow}
        </AppText>
        <AppText variant="small" tone="soft">
          {text}
        </AppText>
      </View>
    </View>
  );
}

/**
 * Here `advice` is the service's answer itself, no longer the record around it, and it can't be
 * null.
 */
type AdviceProps = Omit<MealDishAdvicePanelProps, 'advice'> & { advice: JsonRecord };

function Advice({
  advice,
  contract,
  isApplying,
  isApplied,
  onOpenRecipe,
  onDismiss,
  onApplyRecipePatch,
}: AdviceProps) {
  const { candidate, statusLabel, title, scoreText, message, sections, openLabel, nextActionText } =
    readDishAdvice(advice);
  // Decided once, so the button's presence and the contract it sends can't disagree, and the
  // handler needs no null check.
  const ready = isRecipePatchContractReady(contract) ? contract : null;

  // The layers depend on `pointerEvents`. The header is `box-none`, so its empty space passes taps
  // down to the dismiss area while the score inside stays pressable. The body is `none`, so a tap
  // on its texts dismisses the advice. The recipe and apply buttons come later in the tree, lie
  // over the dismiss area and take their own presses.
  return (
    <View style={styles.panel}>
      {/* Lies under the texts, which let taps through: buttons inside a button would be lost to a screen reader. */}
      <Tappable aria-label="Скрыть совет" onPress={onDismiss} style={StyleSheet.absoluteFill} />
      <View style={[styles.header, styles.passive]}>
        <AppText variant="eyebrow" tone="accent" style={[styles.status, styles.untouchable]}>
          {statusLabel}
        </AppText>
        {!!scoreText && (
          <Tappable aria-label={`${scoreText}, что это значит`} onPress={explainScore} style={styles.score}>
            <AppText variant="smallStrong" tone="accent" style={styles.pill}>
              {scoreText}
            </AppText>
          </Tappable>
        )}
        <View style={styles.untouchable}>
          <Icon name="close" size={18} tone="muted" />
        </View>
      </View>
      <View style={[styles.body, styles.untouchable]}>
        <AppText variant="subheading" role="heading" aria-level={4}>
          {title}
        </AppText>
        {!!message && (
          <AppText variant="small" tone="soft">
            {message}
          </AppText>
        )}
        {sections.map((section) => (
          <View key={section.title}>
            <AppText variant="smallStrong">{section.title}</AppText>
            {section.lines.map((line, position) => (
              <AppText key={position} variant="small" tone="soft">{`• ${line}`}</AppText>
            ))}
          </View>
        ))}
        {!!nextActionText && (
          <AppText variant="small" tone="muted">{`Следующий шаг: ${nextActionText}`}</AppText>
        )}
        {isApplied && (
          <AppText variant="small" tone="success">
            Блюдо уже встроено в этот приём пищи.
          </AppText>
        )}
      </View>
      {candidate && (
        <Button
          variant="secondary"
          compact
          label={openLabel}
          onPress={() => onOpenRecipe?.(candidate)}
          style={styles.wide}
        />
      )}
      {ready && (
        <Button
          variant="secondary"
          compact
          icon="chef-hat"
          label={isApplying ? 'Применяю…' : 'Применить блюдо в план'}
          busy={isApplying}
          onPress={() => onApplyRecipePatch?.(ready)}
          style={styles.wide}
        />
      )}
    </View>
  );
}

/**
 * The negative margin of `score` lets its touch area reach past the header row without making the
 * row taller. `overflow: 'hidden'` on `pill` is what clips the background of a text to its rounded
 * corners on iOS.
 */
const styles = StyleSheet.create({
  panel: {
    gap: space.sm,
    padding: space.md,
    borderRadius: radius.row,
    borderWidth: 1,
    borderColor: lines.accent,
    backgroundColor: surfaces.control,
  },
  told: { flexDirection: 'row', gap: space.md },
  body: { gap: space.sm, paddingBottom: space.xs },
  words: { flex: 1, gap: space.xxs },
  header: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  status: { flex: 1 },
  passive: { pointerEvents: 'box-none' },
  untouchable: { pointerEvents: 'none' },
  score: { alignItems: 'center', marginVertical: -space.md },
  pill: {
    paddingHorizontal: space.sm,
    paddingVertical: space.xxs,
    borderRadius: radius.row,
    overflow: 'hidden',
    backgroundColor: surfaces.selected,
    fontVariant: ['tabular-nums'],
  },
  wide: { alignSelf: 'stretch' },
});
