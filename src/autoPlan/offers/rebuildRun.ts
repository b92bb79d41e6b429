/** A rebuild that is sent meal by meal, and so can stop half way. */
import { contractMealTitles } from '@/lib/autoPlan/inventoryRebuild';
import { firstText, isRecord, type JsonRecord, readPath, readRecord, readText } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import type { EditorCore } from '../state/editorCore';

/**
 * These codes make an offer stale under whatever status they come. A 409 with a code that is not
 * listed leaves the offer open, so a new code of the service has to be added here before it
 * withdraws one.
 */
const STALE_CODES = [
  'patch_contract_not_found',
  'expected_before_fingerprint_mismatch',
  'idempotency_key_mismatch',
  'inventory_today_rebuild_not_today',
  'inventory_rebuild_day_not_allowed',
  'inventory_rebuild_prior_meal_required',
  'inventory_today_rebuild_target_invalid',
  'inventory_today_rebuild_meal_already_confirmed',
];

/**
 * Filled by the loop that sends the meals and read by the failure handler, so it must be up to
 * date at the moment a request throws.
 */
export interface RebuildRun {
  /** As the service has applied them, in order. */
  applied: JsonRecord[];
  /**
   * Set before the request goes out and not cleared after the answer, so that after a failure it
   * names the meal that stopped.
   */
  underWay: JsonRecord | null;
}

/** "unsafe" and "stale" withdraw the offer; after any other failure it can be tried again. */
type RebuildFailure = 'unsafe' | 'stale' | 'other';

/**
 * Falls back to the contract that was sent, so that an answer without a patch still leaves
 * something to show and to name.
 */
export const appliedPatchOf = ({ patch }: JsonRecord, sent: JsonRecord) => (isRecord(patch) ? patch : sent);

/**
 * Goes from the last applied meal backwards, and within one patch asks its own audit before that
 * of the snapshot. If only the first of two patches has an audit, that one is returned; if neither
 * has, undefined.
 */
export function lastDayMacroAudit({ applied }: RebuildRun): JsonRecord | undefined {
  // Copied first, because `reverse` works in place and would turn round the order of the run
  // itself.
  return [...applied]
    .reverse()
    .flatMap((patch) => [patch.day_macro_audit, readPath(patch, 'contract_snapshot.day_macro_audit')])
    .find(isRecord);
}

/**
 * The code may stand on the error or inside its `detail`; the error's own goes first. A failure
 * with neither status nor code, such as a lost connection, ends as "other".
 */
export function rebuildFailureOf(error: unknown): RebuildFailure {
  const { status, code: ownCode, detail } = readRecord(error);
  const code = firstText(ownCode, readRecord(detail).code);
  if (code === 'bad_inventory_contract') return 'unsafe';
  return shouldClearInventoryRebuildOffer(status, code) ? 'stale' : 'other';
}

function shouldClearInventoryRebuildOffer(status: unknown, code: string): boolean {
  return status === 404 || (status === 409 && !code) || STALE_CODES.includes(code);
}

/**
 * An "other" failure is withdrawn as stale too. That matters after a partial run, where the offer
 * still lists meals that are already done.
 */
export function withdrawOffer(editor: EditorCore, failure: RebuildFailure): Promise<void> {
  return failure === 'unsafe' ? editor.markInventoryOfferUnsafe() : editor.markInventoryOfferStale();
}

export function tellUnsafe() {
  alerts.show(
    'Нужна безопасная замена',
    'Для части продуктов не удалось подтвердить безопасную замену. Обнови План, чтобы получить свежий вариант.',
  );
}

export function tellStopped(run: RebuildRun) {
  alerts.show('Рацион обновлён частично', partialApplyMessage(run));
}

function partialApplyMessage({ applied, underWay }: RebuildRun): string {
  const titles = applied.map((patch) => contractMealTitles([patch])[0] ?? readText(patch.meal_title));
  // A title that occurs twice is named once and empty ones are dropped. Patches for "Обед", "Обед"
  // and "" give just "Обед"; with nothing left the general sentence is used.
  const done = [...new Set(titles)].filter(Boolean).join(', ');
  const [stoppedAt] = contractMealTitles([underWay]);
  return [
    done ? `Уже обновлены: ${done}.` : 'Часть приёмов уже обновлена.',
    stoppedAt
      ? `Для приёма «${stoppedAt}» пересборка остановилась.`
      : 'Остальную пересборку пришлось остановить.',
    'Обнови План, чтобы продолжить со свежим вариантом.',
  ].join(' ');
}
