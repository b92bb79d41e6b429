import { log } from '@/lib/log';
import { readRecord, readText } from '@/lib/read';
import { links } from '@/platform/links';

/** Whoever has the rest of a payment link can see the payment, so it is never logged. */
function partsOf(url: string) {
  const [, scheme = 'unknown', host = 'unknown'] = /^([^:/?#]+):\/\/([^/?#]*)/.exec(url.toLowerCase()) ?? [];
  return { scheme, host };
}

/** The system's message quotes the link. */
function failureFields(error: unknown) {
  const { name, message } = readRecord(error);
  return { name, message: readText(message).replace(/(\w:\/\/[^/?#\s'"]*)[^\s'"]*/g, '$1') };
}

/** To the browser or the bank's app, else to a browser within the app. Its failure is worded for the member. */
export async function openPaymentUrl(url: string): Promise<void> {
  const target = partsOf(url);
  log.info('SUPPLY_PAYMENT_OPEN_ATTEMPT', target);
  try {
    await links.open(url);
    return log.info('SUPPLY_PAYMENT_OPEN_RESULT', { ...target, ok: true, method: 'linking' });
  } catch (error) {
    log.warn('SUPPLY_PAYMENT_OPEN_LINKING_FAILED', { ...target, ...failureFields(error) });
  }
  if (/^https?$/.test(target.scheme)) {
    try {
      const result = await links.openInApp(url);
      return log.info('SUPPLY_PAYMENT_OPEN_RESULT', { ...target, ok: true, method: 'web_browser', result });
    } catch (error) {
      log.warn('SUPPLY_PAYMENT_OPEN_WEBBROWSER_FAILED', { ...target, ...failureFields(error) });
    }
  }
  throw new Error('Не удалось открыть платёжную страницу. Проверьте, что на телефоне доступен браузер.');
}
