import { firstText, type JsonRecord, readRecord, readText, readTexts } from '@/lib/read';

/** What the service writes for an unknown figure counts as 0 here; only an absent one is none. */
function numberOf(value: unknown): number {
  const isScalar = value === null || ['number', 'string'].includes(typeof value);
  return isScalar ? Number(value) : NaN;
}

/** "18.0–22.5%"; nothing without both bounds. */
export function formatBodyfatRange(range: unknown): string | undefined {
  const { low, high } = readRecord(range);
  const bounds = [low, high].map(numberOf);
  return bounds.every(Number.isFinite) ? `${bounds.map((bound) => bound.toFixed(1)).join('–')}%` : undefined;
}

const UNDERESTIMATE_RISKS = new Map([
  ['high', 'высокий риск занижения'],
  ['medium', 'есть риск занижения'],
  ['watch', 'есть слабый сигнал занижения'],
]);

/** A second opinion on the estimate. Empty unless it is an observation that leaves the estimate as it is. */
export function calibrationObserverText(observer: unknown): string {
  const { observer_only, risk, suggested_observer_range, messages } = readRecord(observer);
  const riskText = UNDERESTIMATE_RISKS.get(readText(readRecord(risk).underestimate));
  if (observer_only !== true || !riskText) return '';
  const range = formatBodyfatRange(suggested_observer_range);
  const [message] = readTexts(messages);
  return [
    `\nКалибровка: ${riskText}.${range ? ` Осторожный диапазон: ${range}.` : ''}`,
    ...(message ? [message] : []),
    'Это наблюдение, основной процент пока не заменяем.\n',
  ].join('\n');
}

/** The estimate in words, for the alert after an analysis. */
export function analysisResultText(reply: JsonRecord): string {
  const info = readRecord(reply.info);
  const percent = firstText(info.display_bodyfat_percent, info.combined_fat_percent, '—');
  const confidence = numberOf(info.confidence);
  const warnings = readTexts(info.quality_warnings).slice(0, 2);
  return [
    `Жир по данным AI: ${formatBodyfatRange(info.bodyfat_range) ?? `${percent}%`}\n`,
    Number.isFinite(confidence) ? `Уверенность: ${Math.round(confidence * 100)}%\n` : '',
    `Состояние: ${readText(info.state) || '—'}\n`,
    warnings.length ? `\n${warnings.join('\n')}\n` : '\n',
    calibrationObserverText(info.calibration_observer),
    info.calibration_recommended === true ? '\nДля точности добавьте InBody/DEXA-калибровку.\n' : '',
    `\n${readText(info.recommendation)}`,
  ].join('');
}
