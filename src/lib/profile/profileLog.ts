import { dorvakDebugLogsEnabled, errorFields, log } from '../log';
import { readRecord } from '../read';

export function profileSafeStringify(value: unknown): string {
  if (typeof value === 'string') return value;
  const error = value instanceof Error ? value : null;
  try {
    const fields = error && { ...error, name: error.name, message: error.message, stack: undefined };
    return JSON.stringify(fields ?? value) ?? String(value);
  } catch {
    return error ? `${error.name}: ${error.message}` : String(value);
  }
}

export function profileShort(value: unknown, limit = 1200): string {
  const text = profileSafeStringify(value);
  return text.length > limit ? `${text.slice(0, limit)}…` : text;
}

export function formatProfileSyncError(error: unknown): string {
  return profileShort(error, 1800);
}

/** The whole error quotes the address and the answer, that is personal data, so it needs the debug flag. */
export function logProfileFailure(message: string, error: unknown) {
  log.warn(message, {
    scope: readRecord(error).scope,
    ...errorFields(error),
    ...(dorvakDebugLogsEnabled() && { error: formatProfileSyncError(error) }),
  });
}
