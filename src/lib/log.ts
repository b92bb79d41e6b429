import { readRecord, readText } from './read';

type Fields = Record<string, unknown>;

export function dorvakDebugLogsEnabled(): boolean {
  const setting = readText(process.env.EXPO_PUBLIC_DEBUG_LOGS).toLowerCase();
  return ['1', 'true', 'yes', 'on', 'debug'].includes(setting);
}

/** Fields carry ids, codes and counts; never names, addresses, measurements or tokens. */
export const log = {
  debug(message: string, fields: Fields = {}) {
    if (dorvakDebugLogsEnabled()) console.log(message, fields);
  },
  info(message: string, fields: Fields = {}) {
    console.info(message, fields);
  },
  warn(message: string, fields: Fields = {}) {
    console.warn(message, fields);
  },
};

/** What may be logged of an error. Its message can quote an address or an answer, so it needs the debug flag. */
export function errorFields(error: unknown): Fields {
  const { name, status, code, message } = readRecord(error);
  return { name, status, code, ...(dorvakDebugLogsEnabled() && { message }) };
}
