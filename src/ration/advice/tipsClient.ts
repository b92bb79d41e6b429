/*
 * Asks the service for its next tip on a day and reports back when the member taps it. Both calls
 * send the same kind of subject, and the tip's id from the first goes into the second, which ties
 * the tap to the tip.
 */
import { quoted } from '@/lib/api/apiError';
import { requestJson } from '@/lib/api/requestJson';
import { isRecord, readRecord, readText } from '@/lib/read';

const SURFACE = 'ration_builder';

/** What the service left out is empty. */
export interface NutritionTip {
  /**
   * Goes back to the service as `tip_id` when the tip is tapped.
   */
  id: string;
  title: string;
  text: string;
  tone: string;
  buttonLabel: string;
  opensFoodLog: boolean;
  route: string;
}

/** The id is made of the day's figures, so it recurs. */
type TipSubject = { request_id: string; ymd: string };

export async function getNextNutritionTip(
  subject: TipSubject,
  context: object,
): Promise<NutritionTip | null> {
  const { tip } = await requestJson('/nutrition/tips/next', {
    body: { ...subject, surface: SURFACE, context },
    refusal: quoted('nutrition tips next'),
  });
  // An answer without a tip isn't an error; null leaves room for the app's own hint.
  if (!isRecord(tip)) return null;
  // A tip without a button reads as an empty record, so label and route become empty text and
  // `opensFoodLog` false.
  const { label, action, route } = readRecord(tip.cta);
  return {
    id: readText(tip.tip_id),
    title: readText(tip.title),
    text: readText(tip.text),
    tone: readText(tip.tone),
    buttonLabel: readText(label),
    opensFoodLog: action === 'open_food_log',
    route: readText(route),
  };
}

export async function sendNutritionTipEvent(subject: TipSubject, tipId: string): Promise<void> {
  await requestJson('/nutrition/tips/events', {
    body: {
      ...subject,
      tip_id: tipId,
      surface: SURFACE,
      event: 'clicked',
      metadata_json: { source: SURFACE },
    },
    refusal: quoted('nutrition tips event'),
  });
}
